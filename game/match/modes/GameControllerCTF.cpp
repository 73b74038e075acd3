/*
 * Puts players and bots of a versus match at their side's starts and, in Capture the flag, ends
 * the match when a base falls. The first frame hooks the start of the match, switches off the
 * guards and, for Capture the flag alone, clears away other bases, sets the gates' health and
 * begins a check that repeats every 0.2 seconds. At the start, the owning peer places the bots,
 * while each peer places its own player in a routine that waits until there is a body and a team.
 */
#include "game/match/modes/GameControllerCTF.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/paths/WalkArea.h"
#include "engine/time/Routine.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/StageConfig.h"
#include "game/match/modes/StartingPlaces.h"
#include "game/match/modes/objects/SideColours.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/units/TalvecAISystem.h"

namespace {

bool HasTwoSides() {
    return !ModeNow().IsFreeForAll();
}

// Without a point the bot stays where it stands.
void PutBotAt(const BotController& bot, Ref<SceneObject> point) {
    if (!point)
        return;
    bot.botTalvec->transform.SetRotation({});
    bot.MoveBotToPosition(point->transform.Position());
}

Ref<ZelvorActor> ActorOfBase(Ref<SceneObject> base) {
    return base ? base->Get<ZelvorActor>() : nullptr;
}

}  // namespace

void GameControllerCTF::Describe(ClassOf<GameControllerCTF>& it) {
    // RemoveOtherBases reads the wave manager's target, so that one has to go first.
    it.RunsAfter<WaveManager>();
    it.Field("TeamABase", &GameControllerCTF::TeamABase);
    it.Field("TeamBBase", &GameControllerCTF::TeamBBase);
    it.Field("respawnLimit", &GameControllerCTF::respawnLimit);
    it.Field("gateHealth", &GameControllerCTF::gateHealth);
    it.Field("guards", &GameControllerCTF::guards);
    it.Field("goalSign", &GameControllerCTF::goalSign);
}

void GameControllerCTF::OnFirstFrame() {
    const AppSettings& settings = *AppSettings::instance;
    // Who fights for bases is placed by that mode.
    if (!settings.IsPlayingInVersusMode() || ModeNow().isForBases)
        return;
    GameControllerBase& hub = *GameControllerBase::instance;
    hub.GameStarted.Add(*this, &GameControllerCTF::OnGameStarted);
    for (const Ref<SceneObject>& guard : guards)
        guard->SetActive(false);
    if (settings.gameType != GameType::CaptureTheFlag)
        return;
    RemoveOtherBases();
    SetHealthOfGates();

    hub.WinnerTeam = -1;
    hub.respawnLimit = respawnLimit;
    hub.hasRespawnLimit = true;
    // Not at its death: both may fall in the same frame, or their side be about to come back.
    Repeat(0.2f, 0.2f, &GameControllerCTF::EndWithFallenBase);
}

void GameControllerCTF::RemoveOtherBases() const {
    // Unless both bases are set, nothing is cleared away.
    if (!TeamABase || !TeamBBase)
        return;
    for (const Ref<StageConfig>& stage : FindAll<StageConfig>())
        if (const Ref<SceneObject> base = stage->mainBase; base && base != TeamABase && base != TeamBBase)
            base->SetActive(false);
    // Units would walk around what isn't there, which in the middle of a land is a detour for one side.
    for (const Ref<WalkArea>& area : FindAll<WalkArea>())
        area->Mend();
    GameControllerBase& hub = *GameControllerBase::instance;
    // A target that still stands is kept. If it was among the bases switched off, the waves and
    // the objective turn to TeamABase.
    if (const Ref<SceneObject> target = hub.waveManager->target; target && !target->IsActiveSelf()) {
        hub.waveManager->SetWavesTarget(TeamABase);
        hub.MainObjective = TeamABase;
    }
}

void GameControllerCTF::SetHealthOfGates() const {
    for (const Ref<SceneObject>& base : {TeamABase, TeamBBase})
        if (const Ref<ZelvorActor> gate = ActorOfBase(base)) {
            // Whoever joins late may know already what is left of it.
            const bool isWhole = gate->CurrentHealth == gate->StartingHealth;
            // With gateHealth at 5000, a gate at 8000 of 8000 becomes 5000 of 5000, while one at
            // 3200 of 8000 keeps its 3200. isWhole is taken before, since StartingHealth changes
            // here.
            gate->StartingHealth = gateHealth;
            gate->CurrentHealth = isWhole ? gateHealth : std::min(gate->CurrentHealth, gateHealth);
        }
}

int GameControllerCTF::HealthOfGate(int side) const {
    const Ref<ZelvorActor> gate = ActorOfBase(GateOf(side));
    // Rounded up, so that a standing gate doesn't read 0: with 1 of 5000 left, 0.02 percent
    // becomes 1.
    return !gate || gate->IsDead ? 0 : static_cast<int>(std::ceil(gate->HealthShare() * 100));
}

bool GameControllerCTF::HasGateFallen(int side) const {
    const Ref<ZelvorActor> gate = ActorOfBase(GateOf(side));
    // A gate that doesn't exist has not fallen, or a level without one would end at once.
    return gate && gate->IsDead;
}

void GameControllerCTF::EndWithFallenBase() {
    const bool hasFirst = !HasGateFallen(0), hasSecond = !HasGateFallen(1);
    // If only the second gate has fallen, side 0 wins; if only the first, side 1; with both down
    // in the same check it is a draw. Once the match no longer runs, further checks do nothing.
    if (IsMine() && GameControllerBase::IsRunning() && !(hasFirst && hasSecond))
        GameControllerBase::instance->SetGameEndedTeams(hasFirst ? 0 : hasSecond ? 1 : MatchScores::Draw);
}

void GameControllerCTF::OnGameStarted() {
    // Should the event come again, nobody is thrown back to the start.
    if (std::exchange(hasPlaced, true))
        return;
    if (IsMine())
        PlaceBots();
    Start(PlacePlayer());
}

void GameControllerCTF::PlaceBots() const {
    for (const Ref<BotController>& bot : FindAll<BotController>())
        MoveBotToSpawnPos(*bot);
}

void GameControllerCTF::MoveBotToSpawnPos(const BotController& bot) const {
    PutBotAt(bot, StartingPlaceOf(bot));
}

Routine GameControllerCTF::PlacePlayer() {
    // A newcomer hears of the match before it has a body and a team.
    while (!ZelvorCharacter::Local() || !PlayerKeys::Team.Of(network->Room().Me()))
        co_await NextFrame();
    const int team = GameControllerBase::MyTeam();
    // With two sides, team 0 is side 0 and another team is side 1. In a free-for-all the places in
    // the room alternate: 0, 2 and 4 go to side 0, 1 and 3 to side 1.
    const int side = HasTwoSides() ? team != 0 : PositionInRoom() % 2;
    const Ref<SceneObject> goal = side == 0 ? TeamBBase : TeamABase;
    GameControllerBase::instance->MainObjective = goal;
    if (HasTwoSides())
        SideColours::ShowAllTo(side);
    if (goal && goalSign && AppSettings::instance->gameType == GameType::CaptureTheFlag)
        Create(*goalSign, {.position = goal->transform.Position()});
    MoveToStartingPlace(side);
    ForbidBuildingAtStartsOf(1 - side);
}
