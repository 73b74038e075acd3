#include "game/online/opponents/DuelRoom.h"

#include "engine/network/Network.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/PasswordCheck.h"
#include "game/online/opponents/MatchMakerController.h"

void DuelRoom::Describe(ClassOf<DuelRoom>& it) {
    it.Remote("SetDuel", &DuelRoom::SetDuel, From::Master);
}

void DuelRoom::OnCreated() {
    network->PlayerInScene.Add(*this, &DuelRoom::NoteOpponent);
    network->PlayerLeft.Add(*this, [this](const RoomPlayer&, Ending) { EndIfOneHasLeft(); });
    network->MasterChanged.Add(*this, &DuelRoom::EndIfOneHasLeft);
}

void DuelRoom::NoteOpponent(int player) {
    const int me = network->Room().Me().number;
    const Ref<MatchMakerController> maker = MatchMakerController::instance;
    if (duel || player == me || !maker || maker->currentState != MatchMakerController::State::GameCreated)
        return;
    // Nobody else knows the name of the room, until now.
    Call(To::AllBuffered, &DuelRoom::SetDuel, me, player);
    CorePhotonLauncher::instance->object.Get<PasswordCheck>()->ChangeAccess("", false);
}

void DuelRoom::SetDuel(int creator, int opponent) {
    duel = {creator, opponent};
}

void DuelRoom::EndIfOneHasLeft() {
    if (!duel || !network->Room().IsMaster() || !GameControllerBase::IsRunning())
        return;
    const RoomPlayer* creator = network->Room().FindPlayer(duel->first);
    const RoomPlayer* opponent = network->Room().FindPlayer(duel->second);
    if (bool(creator) == bool(opponent))
        return;
    const RoomPlayer& winner = creator ? *creator : *opponent;
    GameControllerBase::instance->SetGameEndedTeams(PlayerKeys::Team.Of(winner).value_or(0));
}
