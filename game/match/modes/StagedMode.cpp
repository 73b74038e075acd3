/*
 * Keeps the stage that is played the same on all peers, and brings scene, hub and director in line
 * with it. The deciding peer moves on through `ReachCheckPoint`, `RestAtCheckPoint` and
 * `InvokeStageConfig`; `Progress` and `TakeProgress` carry the state to the others. `Refresh`
 * compares that state with what it last saw to and acts on the differences, so it can be called
 * again at no cost. The derived mode says which base is shown, whether a way leads there and what
 * the waves aim at.
 */
#include "game/match/modes/StagedMode.h"

#include <algorithm>
#include <cmath>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/objects/DrawnWay.h"
#include "game/match/strategist/Overmind.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/PathIndicator.h"

namespace {

bool IsCustomMatch() {
    return AppSettings::instance->difficulty == AppSettings::Difficulty::Custom;
}

}  // namespace

void StagedMode::Describe(ClassOf<StagedMode>& it) {
    it.Inherits<MatchMode>();
    it.Field("way", &StagedMode::way);
    it.Field("lastStagePlayerTransform", &StagedMode::lastStagePlayerTransform);
    it.Field("lastStagePanelTransform", &StagedMode::lastStagePanelTransform);
    it.Field("escortCheckpointTime", &StagedMode::escortCheckpointTime);
    it.Field("escortCheckpointAllowEnemies", &StagedMode::escortCheckpointAllowEnemies);
    it.Event("checkPointReached", &StagedMode::checkPointReached);
    it.Remote("NotifyCheckPointReached", &StagedMode::NotifyCheckPointReached, From::Master);
}

int StagedMode::GetEscortCheckpointTime(bool getDefault) const {
    const auto* map = WorldBuilder::RulesOfMap(getDefault);
    // A map's 0 counts as unset: with 45 the rest lasts 45 seconds, with 0 as long as the mode's
    // own field says.
    return map && map->escortCheckpointTime > 0 ? map->escortCheckpointTime : escortCheckpointTime;
}

bool StagedMode::GetEscortCheckpointAllowEnemies(bool getDefault) const {
    const auto* map = WorldBuilder::RulesOfMap(getDefault);
    // A map can add this permission but not take it away.
    return escortCheckpointAllowEnemies || (map && map->escortCheckpointAllowEnemies);
}

// ---- Which stage

void StagedMode::Begin() {
    // Without stages `last` would be -1, and `std::clamp` is undefined when its upper bound lies
    // below the lower.
    if (!Decides() || GameControllerBase::IsRunning() || stages.empty())
        return;
    const int last = static_cast<int>(stages.size()) - 1;
    // A checkpoint may lie beyond this level: with 4 stages, 7 becomes 3.
    currentLevel = IsCustomMatch() ? last : std::clamp(*GameControllerBase::checkpoint, 0, last);
}

ValueList StagedMode::Progress() const {
    // `TakeProgress` reads these by position, so both must keep the same order and types.
    return {currentLevel, waitingForPlayers, isAtCheckPoint, WriteSeconds(checkPointTimer)};
}

void StagedMode::TakeProgress(StateReader& progress) {
    const int level = progress.Read<int>();
    // Checked before anything is assigned: the number becomes an index into `stages`, and a bad
    // one leaves the present state as it was.
    if (!IsStage(level))
        throw std::runtime_error("The master names stage " + std::to_string(level) +
                                 ", which this level lacks");
    currentLevel = level;
    waitingForPlayers = progress.Read<bool>();
    isAtCheckPoint = progress.Read<bool>();
    checkPointTimer = ReadSeconds(progress);
}

void StagedMode::LoadStage(int index, bool showWay) {
    constexpr float AfterTheLastBanner = 4.5f;
    if (!IsPlayed() || !IsStage(index))
        return;
    currentLevel = index;
    Refresh();
    if (!showWay)
        return;
    if (LevelMusicManager::instance)
        LevelMusicManager::instance->PlayClip("desert");
    // A second call within the 4.5 seconds starts the wait anew, so the objective is announced
    // once.
    CancelDelays(&StagedMode::NotifyObjectiveChanged);
    Delay(AfterTheLastBanner, &StagedMode::NotifyObjectiveChanged);
}

// The conditions are tested when the delay is over, since the match may have ended or the base
// been reached meanwhile.
void StagedMode::NotifyObjectiveChanged() {
    GameControllerBase& hub = *GameControllerBase::instance;
    // Lessons say it themselves.
    if (GameControllerBase::IsRunning() && waitingForPlayers && !PlaceRules::Here().hasLessons)
        hub.ObjectiveChanged.Raise();
}

std::optional<MatchMode::Errand> StagedMode::Elsewhere() const {
    // The task stays empty without a goal or a running match, so `wayGoal` is read below only when
    // it is set.
    const std::string task = wayGoal && GameControllerBase::IsRunning() ? Task() : "";
    return task.empty() ? std::nullopt : std::optional(Errand{wayGoal->transform.Position(), task});
}

void StagedMode::Refresh() {
    if (!IsStage(currentLevel))
        return;
    const bool isRunning = GameControllerBase::IsRunning();
    // Until the start the difficulty may change, and with it the waves.
    const bool hasStarted = !std::exchange(wasRunning, isRunning) && isRunning;
    // `before` is -1 on the first pass of this peer, which the steps below tell apart from a
    // change of stage.
    const int before = std::exchange(loadedLevel, currentLevel);
    if (before != currentLevel || hasStarted)
        HandStageToMatch();
    if (before != currentLevel)
        FreeSupplyOfStagesLeft();
    // For a peer whose first pass finds a later stage, as when it joins late. Going from stage 1
    // to 2, `before` is 1 and the players walk.
    if (before < 0 && currentLevel > 0)
        PositionPlayerAtCheckPoint();

    for (int index = 0; index < std::ssize(stages); ++index) {
        const Ref<SceneObject> base = BaseOf(index);
        if (!base || base->IsActiveSelf() == (index == ShownBase()))
            continue;
        // Asked before `SetActive`, while the flag still tells that this base is the one to
        // vanish. Only the deciding peer creates the effect, or there would be one for each peer.
        if (base->IsActiveSelf() && isRunning && before >= 0 && Decides())
            network->Create("MaterializeSFX", base->transform.Position(), base->transform.Rotation());
        base->SetActive(index == ShownBase());
    }

    const std::optional<WayToShow> shown = isRunning ? WayNow() : std::nullopt;
    const Ref<SceneObject> goal = !shown ? nullptr : shown->goal ? shown->goal : BaseOf(ShownBase());
    // Only a change of goal redraws the way; a new walker or other markers alone don't.
    if (std::exchange(wayGoal, goal) == goal)
        return;
    // Reads `wayGoal`, so it has to follow the exchange.
    ShowPathIndicators();
    // A goal exists only when `shown` holds a value, so this test also covers the reads of
    // `shown`.
    if (way && goal)
        way->Show({.walker = shown->walker,
                   .lastBase = BaseOf(ShownBase() - 1),
                   .base = goal,
                   .hasMarkers = shown->hasMarkers,
                   .hasSign = shown->hasSign});
    else if (way)
        way->Hide();
}

void StagedMode::HandStageToMatch() {
    const StageConfig& stage = *stages[currentLevel];
    GameControllerBase& hub = *GameControllerBase::instance;
    WaveManager& director = *hub.waveManager;
    // An empty list of waves, groups or starting places leaves what hub and director already have.
    // Drop points and nest destinations are replaced even by an empty list.
    if (std::vector<Wave> waves = stage.GetWavesByDifficulty(); !waves.empty())
        director.waves = std::move(waves);
    if (!stage.attackGroups.empty())
        director.attackGroups = stage.attackGroups;
    director.externalSpawn = stage.externalSpawn && !IsCustomMatch();
    if (!stage.playerSpawnPoints.empty())
        hub.playerSpawnLocationsA = stage.playerSpawnPoints;
    hub.DropshipPoints = stage.dropPoints;
    if (Overmind::instance)
        Overmind::instance->possibleSpawnerDestinations = stage.possibleSpawnerLocations;
    AimWaves();
}

void StagedMode::FreeSupplyOfStagesLeft() const {
    for (const Ref<ZelvorActor>& actor : livingActors->All()) {
        const auto distance = [&](const Ref<StageConfig>& stage) {
            const Ref<SceneObject> base = stage->mainBase;
            return base ? Distance(base->transform.Position(), actor->transform.Position()) : INFINITY;
        };
        // A stage without a base is infinitely far. With stage 2 in play, a structure 10 from base
        // 1 and 40 from base 2 belongs to stage 1 and gives its supply back.
        const auto nearest = std::ranges::min_element(stages, {}, distance);
        const Ref<ActorVisualStatus> status = actor->object.Get<ActorVisualStatus>();
        if (status && actor->object.Get<ZelvorStructure>() && nearest - stages.begin() < currentLevel)
            status->ReturnSupply();
    }
}

void StagedMode::ShowPathIndicators() const {
    // A hint bears the number of the stage it leads away from: while base 2 is shown, those of
    // stage 1 are visible.
    for (const Ref<PathIndicator>& hint : FindAll<PathIndicator>(Inactive::Include))
        hint->SetVisible(wayGoal && hint->stage == ShownBase() - 1);
}

void StagedMode::PositionPlayerAtCheckPoint() const {
    constexpr float BeforeThePlayer = 3.2f;
    if (!IsStage(currentLevel) || !ZelvorPlayerController::instance)
        return;
    const std::vector<Ref<SceneObject>>& starts = stages[currentLevel]->playerSpawnPoints;
    // The special place counts only in a Custom match; else the first starting place is taken, and
    // without one nobody is moved.
    const Ref<SceneObject> start = IsCustomMatch() && lastStagePlayerTransform ? lastStagePlayerTransform
                                   : starts.empty()                            ? nullptr
                                                                               : starts.front();
    if (!start)
        return;
    const Transform& place = start->transform;
    ZelvorPlayerController::instance->MovePlayerTo(place);

    const Ref<InGameMenuUIController> menu = FindFirst<InGameMenuUIController>();
    // Without a panel place the menu goes 3.2 ahead of the starting place, turned by half a circle
    // to face the player.
    if (menu && IsCustomMatch() && lastStagePanelTransform)
        menu->transform.SetPlace(lastStagePanelTransform->transform.Position(),
                                 lastStagePanelTransform->transform.Rotation());
    else if (menu)
        menu->transform.SetPlace(place.Position() + place.Forward() * BeforeThePlayer,
                                 place.Rotation() * Quaternion::Euler(0, 180, 0));
}

// ---- From one to the next

bool StagedMode::IsTimeToLook() {
    // Frames of 0.25 seconds give true on the third, at 0.75. The counter is shared, so a second
    // call in the same frame would shorten the interval.
    if ((counter += FrameTime()) <= ArrivalWatch)
        return false;
    counter = 0;
    return true;
}

void StagedMode::ReachCheckPoint() {
    // Has to come first, since `IsLastStage` reads it: of 3 stages, reaching index 1 begins a
    // rest, reaching index 2 doesn't.
    ++currentLevel;
    waitingForPlayers = false;
    isAtCheckPoint = !IsLastStage();
    checkPointTimer = static_cast<float>(GetEscortCheckpointTime(false));
}

void StagedMode::RestAtCheckPoint() {
    // The timer runs only during a rest, and `InvokeStageConfig` clears the flag, so the rest ends
    // once.
    if (isAtCheckPoint && (checkPointTimer -= FrameTime()) <= 0)
        InvokeStageConfig();
}

void StagedMode::InvokeStageConfig() {
    // The flag is taken down as it is tested, so a second call does nothing. A peer that doesn't
    // decide leaves it alone.
    if (!Decides() || !std::exchange(isAtCheckPoint, false))
        return;
    waitingForPlayers = true;
    // Goes out before the stage is told, because the delayed announcement on each peer needs
    // `waitingForPlayers`.
    Publish();
    TellStage(true);
    GameControllerBase::instance->StartGameBase();
}

void StagedMode::NotifyCheckPointReached() {
    if (!IsPlayed())
        return;
    checkPointReached.Raise();
    GameControllerBase::instance->CheckPointReached.Raise();
}

void StagedMode::EscortModeWarpgateHealthConfig() const {
    if (!Decides() || GameControllerBase::IsRunning())
        return;
    for (const Ref<StageConfig>& stage : stages)
        if (const Ref<ZelvorActor> base = stage->mainBase->Get<ZelvorActor>()) {
            // The doubled maximum is assigned on to the present health: 500 becomes 1000 for both.
            // Each further call before the start doubles again.
            base->CurrentHealth = base->StartingHealth *= 2;
            base->ShareState();
        }
}
