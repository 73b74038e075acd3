#include "game/online/opponents/DuelRoom.h"

#include <algorithm>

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
    // Also by this player: when they play again, the opponent may be there first.
    network->PlayerInScene.Add(*this, [this](int) { NoteOpponent(); });
    // The end board says who has left, and the rest of the hub may hear of it after this.
    network->PlayerLeft.Add(*this,
                            [this](const RoomPlayer&, Ending) { Delay(0, &DuelRoom::EndIfOneHasLeft); });
    network->MasterChanged.Add(*this, &DuelRoom::EndIfOneHasLeft);
}

void DuelRoom::NoteOpponent() {
    const Ref<MatchMakerController> maker = MatchMakerController::instance;
    if (duel || !maker || maker->currentState != MatchMakerController::State::GameCreated)
        return;
    const KnownRoom& room = network->Room();
    const auto opponent = std::ranges::find_if(room.Players(), [&](const auto& player) {
        return player.second.isInScene && maker->IsOpponent(player.second);
    });
    if (opponent == room.Players().end())
        return;
    Call(To::AllBuffered, &DuelRoom::SetDuel, room.Me().number, opponent->first);
    // Nobody else has known the name of the room, until now.
    if (!maker->HavePlayed())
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
