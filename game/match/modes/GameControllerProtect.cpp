/*
 * Runs a match of several bases, where a stage ends, the players or an escort move on, and the
 * next begins. Two values carry that course: currentLevel names the present stage, and
 * waitingForPlayers is set while a way is still to be covered. As the master, Rule and
 * OnStageEnded change them and then publish; Follow and Refresh bring what a peer shows into line
 * with them. A plain match raises currentLevel before the walk, whereas an escort travels from
 * currentLevel towards the base after it, so the base in question is asked of ShownBase.
 */
#include "game/match/modes/GameControllerProtect.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/actors/minerals/CollectorAI.h"
#include "game/command_ui/hud/MainObjectiveAttackAlert.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/SnowRescueController.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/modes/WayToNests.h"
#include "game/match/modes/objects/LiftOff.h"
#include "game/match/modes/objects/ZelvorPayload.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/world/WorldBuilder.h"

namespace {

/// Who loses from this stage on begins there when playing again.
constexpr int StageToResumeAt = 2;

// An object that is gone counts as fallen, and one without a ZelvorActor counts as standing for as
// long as it exists. Where having none is normal, the caller has to check that first, as
// IsAnythingLost does with hasActor.
bool HasFallen(Ref<SceneObject> object) {
    const Ref<ZelvorActor> actor = object ? object->Get<ZelvorActor>() : nullptr;
    return !object || (actor && actor->IsDead);
}

/// A player's own waves wake none.
bool EndsWithNests() {
    return SpawnerController::OfPresentStage() &&
           AppSettings::instance->difficulty != AppSettings::Difficulty::Custom;
}

}  // namespace

void GameControllerProtect::Describe(ClassOf<GameControllerProtect>& it) {
    it.Inherits<StagedMode>();
    it.RunsAfter<CollectorAI>();
    it.Field("isEscort", &GameControllerProtect::isEscort);
    it.Field("actorToProtect", &GameControllerProtect::actorToProtect);
    it.Field("escortMinerSpeed", &GameControllerProtect::escortMinerSpeed);
    it.Field("payloadBombTimer", &GameControllerProtect::payloadBombTimer);
    it.Field("escortSign", &GameControllerProtect::escortSign);
    it.Field("dynamicLevels", &GameControllerProtect::dynamicLevels);
    it.Field("levels", &GameControllerProtect::levels);
    it.Field("finalLevel", &GameControllerProtect::finalLevel);
    it.Field("numStages", &GameControllerProtect::numStages);
    it.Remote("NewtworkLoadStageConfig", &GameControllerProtect::NewtworkLoadStageConfig, From::Master);
}

Ref<GameControllerProtect> GameControllerProtect::Escort() {
    if (!GameControllerBase::instance || AppSettings::instance->gameType != GameType::Protect)
        return {};
    const auto protect = GameControllerBase::instance->object.Get<GameControllerProtect>();
    return protect && protect->isEscort ? protect : nullptr;
}

// Zero or less from the map means that it has no rule of its own, and the scene's value stands: 0
// on the map with 1 here gives 1, and 3 on the map gives 3.
int GameControllerProtect::GetEscortMinerSpeed(bool getDefault) const {
    const auto* map = WorldBuilder::RulesOfMap(getDefault);
    return map && map->escortMinerSpeed > 0 ? map->escortMinerSpeed : escortMinerSpeed;
}

int GameControllerProtect::GetPayloadBombTimer(bool getDefault) const {
    const auto* map = WorldBuilder::RulesOfMap(getDefault);
    return map && map->payloadBombTimer > 0 ? map->payloadBombTimer : payloadBombTimer;
}

// ---- On every peer

bool GameControllerProtect::CanBePlayed() const {
    return dynamicLevels ? !levels.empty() && numStages > 0 : StagedMode::CanBePlayed();
}

void GameControllerProtect::Begin() {
    StagedMode::Begin();
    GameControllerBase& hub = *GameControllerBase::instance;
    hub.StageEnded.Add(*this, &GameControllerProtect::OnStageEnded);
    hub.GameEnded.Add(*this, &GameControllerProtect::AnnounceVictory);
    // Sets payload and collector, which BeginEscort reads, so it has to come before that.
    FindActorToProtect();
    // Nobody would walk back for what they had with them when they lost.
    if (currentLevel > 0 && Decides() && !GameControllerBase::IsRunning())
        BringTanksTo(currentLevel, stages);
    if (isEscort)
        BeginEscort();
    if (dynamicLevels && Decides() && !GameControllerBase::IsRunning())
        AddSection();
}

// TakeProgress reads these in the same order, so a change here needs the same change there. The
// payload's seconds come last, with 0 in their place when there is no payload; the reader may then
// leave them unread without shifting anything else.
ValueList GameControllerProtect::Progress() const {
    // The sections first: they are the stages that the rest speaks of.
    ValueList progress{sectionLevels, sectionBases};
    std::ranges::copy(StagedMode::Progress(), std::back_inserter(progress));
    progress.push_back(wayPointsTaken);
    progress.push_back(payload ? WriteSeconds(payload->countDownTimer) : 0);
    return progress;
}

void GameControllerProtect::TakeProgress(StateReader& progress) {
    // Read into a variable of its own because C++ leaves open in which order the arguments of a
    // call are evaluated; with both reads inside the call, levels and bases could be swapped.
    const auto theirLevels = progress.Read<std::vector<int>>();
    TakeSections(theirLevels, progress.Read<std::vector<int>>());
    StagedMode::TakeProgress(progress);
    wayPointsTaken = progress.Read<std::vector<int>>();
    if (payload)
        payload->countDownTimer = ReadSeconds(progress);
}

void GameControllerProtect::Follow() {
    if (const bool isCarried = payload && payload->IsCarried();
        std::exchange(wasCarried, isCarried) != isCarried)
        Refresh();
    if (payload)
        WarnOfPayload();
    // An errand at home hides the nests, so nestToFind becomes null further down and the way stops
    // leading away from the base.
    const Ref<SpawnerController> nests = ErrandAtHome() ? nullptr : SpawnerController::OfPresentStage();
    const Ref<AlienSpawner> nearest = nests ? nests->NearestAwake() : nullptr;
    // On the way between two it would change with every step.
    constexpr float MuchNearer = 0.5f;
    const auto distanceTo = [](const Ref<AlienSpawner>& nest) {
        return Distance(nest->transform.Position(), RigTravel::Feet(*ZelvorPlayerController::instance));
    };
    // Keeps the nest once chosen until it falls or another is at most half as far: with the
    // present one 40 metres away, a second takes over at 20 and not at 21. Without an awake nest
    // nothing is kept, and the exchange below stores null.
    const bool isKept = nearest && nestToFind && !nestToFind->IsDead &&
                        distanceTo(nearest) > MuchNearer * distanceTo(nestToFind);
    const bool isOther = !isKept && std::exchange(nestToFind, nearest) != nearest;
    const Ref<SceneObject> ride = nestToFind ? RideAtHand(nestToFind->transform.Position()) : nullptr;
    // The exchange stands before isOther so that the new ride is stored even when the nest has
    // changed as well.
    if (std::exchange(rideToNest, ride) != ride || isOther)
        Refresh();
}

void GameControllerProtect::Refresh() {
    if (isEscort)
        RefreshEscort();
    StagedMode::Refresh();
    LeadCollector();
    // Stages count from 0, so this is the third. The note is made once that stage is present and
    // the match runs, also while the players are still on their way to it.
    if (currentLevel == StageToResumeAt && !dynamicLevels && GameControllerBase::IsRunning())
        *GameControllerBase::checkpoint = StageToResumeAt;
}

// The bool adds 1 while an escort is on its way: between base 1 and base 2 currentLevel is still
// 1, and 2 is shown. A plain match has raised currentLevel before the walk, so nothing is added.
// IsTravelling is false at the last stage, which keeps the result within the stages.
int GameControllerProtect::ShownBase() const {
    return currentLevel + IsTravelling();
}

void GameControllerProtect::AimWaves() {
    GameControllerBase& hub = *GameControllerBase::instance;
    // A collector stays the target to the end, but a payload is delivered at the last stage, and
    // from then on the base is what the waves go for.
    const bool isHunted = isEscort && actorToProtect && !(payload && IsLastStage());
    hub.MainObjective = isHunted ? actorToProtect : BaseOf(currentLevel);
    hub.waveManager->SetWavesTarget(hub.MainObjective);
}

std::optional<StagedMode::WayToShow> GameControllerProtect::WayNow() const {
    // Cliffs stand between most bases and their nests, and whoever goes straight ends before one.
    if (!waitingForPlayers && !nestToFind)
        return {};
    if (!waitingForPlayers)
        return WayToShow{.goal = rideToNest ? rideToNest : Ref<SceneObject>(nestToFind->object)};
    // It has a sign of its own, but may lie behind everybody.
    if (payload && !payload->IsCarried())
        return WayToShow{.goal = payload->object};
    return WayToShow{.walker = isEscort ? actorToProtect : nullptr, .hasMarkers = !isEscort, .hasSign = true};
}

// In an escort the travelling itself holds nothing back; a rest does, and that only where enemies
// aren't allowed at check points. In a plain match the waves are held for the whole walk.
bool GameControllerProtect::HoldsWaves() const {
    return isEscort ? isAtCheckPoint && !GetEscortCheckpointAllowEnemies(false) : waitingForPlayers;
}

bool GameControllerProtect::IsAtLandingPads() const {
    return IsLastStage() && object.Get<SnowRescueController>();
}

bool GameControllerProtect::MustGuardShips() const {
    return IsAtLandingPads() && GameControllerBase::instance->waveManager->target != BaseOf(currentLevel);
}

float GameControllerProtect::SecondsToSeeTheEnd() const {
    constexpr float UntilTheLastShipIsUp = 9, UntilThePayloadHasBurst = 3;
    if (GameControllerBase::instance->LastGameWon)
        return IsAtLandingPads() ? UntilTheLastShipIsUp : 0;
    return payload && HasFallen(actorToProtect) ? UntilThePayloadHasBurst : 0;
}

void GameControllerProtect::AnnounceVictory() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (GameControllerBase::instance->LastGameWon && VictorySight::SecondsToSeeTheEnd() > 0 && rig &&
        rig->HUD)
        rig->HUD->ShowWaveCleared();
}

std::string GameControllerProtect::Task() const {
    if (isAtCheckPoint)
        return LocalizationManager::GetText(isEscort && !payload ? "Recharging the collector" : "Recharging");
    if (waitingForPlayers)
        return LocalizationManager::GetText(!isEscort              ? "Go to next point"
                                            : !payload             ? "Escort the collector"
                                            : payload->IsCarried() ? "Carry the payload"
                                                                   : "Take the payload");
    if (const std::optional<Errand> atHome = ErrandAtHome())
        return atHome->words;
    // Nests that are to be destroyed say so themselves.
    if (GameControllerBase::instance->waveManager->pendingSpawners > 0)
        return "";
    // The swarm hunts an escorted collector at the last base too.
    return LocalizationManager::GetText(MustGuardShips()       ? "Guard the ships"
                                        : isEscort && !payload ? "Defend the collector"
                                                               : "Defend the base");
}

std::optional<Vector3> GameControllerProtect::PlaceOfTask() const {
    const bool isToBeTaken = payload && GameControllerBase::IsRunning() && waitingForPlayers &&
                             !isAtCheckPoint && !payload->IsCarried();
    return isToBeTaken ? std::optional(payload->transform.Position()) : std::nullopt;
}

// Picks the most pressing need: first a collector that is falling, then guns for a base about to
// be left, then the base itself at the start or in danger. Follow asks this as well and gives up
// the nests for as long as there is an answer, so a new reason here also turns the drawn way.
std::optional<MatchMode::Errand> GameControllerProtect::ErrandAtHome() const {
    constexpr float InDanger = 0.6f;
    // Who is far away doesn't see it fall.
    const auto isFalling = [](const Ref<SceneObject>& guarded) {
        const Ref<ZelvorActor> actor = guarded ? guarded->Get<ZelvorActor>() : nullptr;
        return actor && actor->HealthShare() < InDanger && MainObjectiveAttackAlert::CallsForHelp(*guarded);
    };
    if (!payload && isFalling(actorToProtect))
        return Errand{actorToProtect->transform.Position(),
                      LocalizationManager::GetText("Defend the collector")};
    const Ref<SceneObject> base = IsStage(currentLevel) ? stages[currentLevel]->mainBase : nullptr;
    if (!base)
        return {};
    const Vector3 place = base->transform.Position();
    // No wave ends before the nests do, and what is left alone without guns falls meanwhile.
    const Ref<SpawnerController> nests = SpawnerController::OfPresentStage();
    const bool isInDanger = isFalling(base);
    const bool isToBeLeft =
        nests && !isEscort && !waitingForPlayers && (nests->AreAwaited() || nests->NearestAwake());
    if (const std::optional<Errand> first = isToBeLeft && !isInDanger ? FortifyFirst(place) : std::nullopt)
        return first;
    // One begins with the back to it, and there is time to build until the first wave.
    const GameControllerBase& hub = *GameControllerBase::instance;
    const bool isToBeFortified = !waitingForPlayers && hub.MainObjective == base &&
                                 hub.waveManager->state == WaveManager::Spawnstate::GameStarting;
    if (!isToBeFortified && !isInDanger)
        return {};
    return Errand{place,
                  LocalizationManager::GetText(MustGuardShips() ? "Guard the ships" : "Defend the base")};
}

// Goes from the most pressing to the least, and the first that applies wins: a payload to take up,
// the rocket of a won match, need at home, the walk with the collector or a tank, and then the
// nest. A match that isn't running gets no further than the rocket.
std::optional<MatchMode::Errand> GameControllerProtect::Elsewhere() const {
    if (const std::optional<Vector3> place = PlaceOfTask())
        return Errand{*place, Task()};
    if (const Ref<LiftOff> rocket =
            GameControllerBase::instance->LastGameWon ? FindFirst<LiftOff>() : nullptr)
        return Errand{rocket->transform.Position(), LocalizationManager::GetText("RocketLeaves")};
    if (!GameControllerBase::IsRunning())
        return {};
    if (const std::optional<Errand> atHome = ErrandAtHome())
        return atHome;
    if (!nestToFind && waitingForPlayers && !isAtCheckPoint && isEscort && !payload && actorToProtect)
        return Errand{actorToProtect->transform.Position(), Task()};
    const bool goesOn = !nestToFind && waitingForPlayers && !isEscort && BaseOf(currentLevel);
    if (const std::optional<Errand> tank =
            goesOn ? TakeTankAlong(BaseOf(currentLevel)->transform.Position()) : std::nullopt)
        return tank;
    if (!nestToFind)
        return StagedMode::Elsewhere();
    if (const std::optional<Errand> ride = RideTo(nestToFind->transform.Position()))
        return ride;
    return Errand{nestToFind->transform.Position(), LocalizationManager::GetText("Destroy the nests")};
}

std::string GameControllerProtect::Countdown() const {
    if (isAtCheckPoint)
        return GetCheckPointTImer();
    return IsPayloadCounting() ? AsClock(payload->countDownTimer) : "";
}

std::string GameControllerProtect::WhyItEnded() const {
    if (GameControllerBase::instance->LastGameWon)
        return IsAtLandingPads() ? "Everybody is aboard"
               : EndsWithNests() ? "The last nest is destroyed"
                                 : "The last base has held";
    if (hasActor && HasFallen(actorToProtect))
        return payload ? "Your payload exploded" : "Your miner unit has been destroyed";
    const WaveManager& director = *GameControllerBase::instance->waveManager;
    const bool isBaseLost = IsBaseLost();
    // IsBaseLost holds there only while the waves go for the base, so another loss at the pads is
    // told as that of a group.
    if (IsAtLandingPads() && !isBaseLost)
        return "A group has fallen";
    return isBaseLost || std::ranges::any_of(director.secondaryTargets, HasFallen)
               ? "Your base has been destroyed"
               : "";
}

// ---- As the master

void GameControllerProtect::Rule() {
    GameControllerBase& hub = *GameControllerBase::instance;
    if (!IsStage(currentLevel))
        return;
    // Judged before any arrival, so reaching the next base in the same frame as a loss doesn't
    // save the match.
    if (IsAnythingLost())
        return hub.SetGameEnded(false);
    if (isEscort)
        RuleEscort();
    else if (waitingForPlayers && IsTimeToLook() && CheckPlayersAtNextBase())
        StartNextStage();
    // The last master may have left between an arrival and the start of its waves.
    if (hub.waveManager->state == WaveManager::Spawnstate::WaitingToStart && !HoldsWaves())
        hub.StartGameBase();
}

// Without hasActor, a match that never had an actor would be lost at once, since HasFallen takes
// null for fallen.
bool GameControllerProtect::IsAnythingLost() const {
    return (hasActor && HasFallen(actorToProtect)) || IsBaseLost();
}

// Looks at ShownBase, so a travelling escort can lose by the base ahead of it, while the one
// behind no longer counts.
bool GameControllerProtect::IsBaseLost() const {
    const Ref<SceneObject> base = BaseOf(ShownBase());
    // At the landing pads the waves go on to those who wait there, and then the gate ends nothing.
    return HasFallen(base) &&
           (!IsAtLandingPads() || GameControllerBase::instance->waveManager->target == base);
}

bool GameControllerProtect::CheckPlayersAtNextBase() const {
    constexpr float Near = 20;
    const Vector3 base = BaseOf(currentLevel)->transform.Position();
    return std::ranges::any_of(GameControllerBase::instance->players, [&](const Ref<ZelvorCharacter>& one) {
        return one && !one->IsDead && Distance(one->transform.Position(), base) < Near;
    });
}

void GameControllerProtect::StartNextStage() {
    // HoldsWaves gives this flag back in a plain match, so it has to fall before the waves are
    // started below; otherwise they would count as held.
    waitingForPlayers = false;
    Publish();
    // Aliens that are left from the last stage would else stand where its base was.
    SendAliveEnemiesToPosition(BaseOf(currentLevel)->transform.Position());
    GameControllerBase::instance->StartGameBase();
    if (currentLevel == StageToResumeAt)
        TellCheckPoint();
}

void GameControllerProtect::OnStageEnded() {
    GameControllerBase& hub = *GameControllerBase::instance;
    // An escort goes on by arriving, and nests that fall between two stages end neither.
    if (!GameControllerBase::IsRunning() || waitingForPlayers || isAtCheckPoint)
        return;
    if (IsLastStage())
        return hub.SetGameEnded(true);
    // The order matters: the waves stop, the new section is laid while currentLevel still names
    // the old stage, and only then does the number go up, so that the stage it names is there.
    // With three stages, the end of stage 0 gives 1 and a walk; once a living player is within 20
    // metres of base 1, StartNextStage begins its waves.
    hub.waveManager->StopWaves();
    if (dynamicLevels)
        AddSection();
    ++currentLevel;
    waitingForPlayers = true;
    Publish();
    TellStage(true);
}

void GameControllerProtect::TellStage(bool showWay) {
    Call(To::All, &GameControllerProtect::NewtworkLoadStageConfig, currentLevel, showWay);
}
