/*
 * Runs a match against the hive: wakes the first nests, keeps the list of the living ones, decides
 * victory and defeat, and passes the state to the other peers. Think drives it each frame. Every
 * peer strikes fallen nests off the list, but the master alone goes on to Rule, or to InitOvermind
 * as long as no nest has woken. Rule runs the strategy cycle before attack, probes and expansion,
 * because these read what the cycle has just set. ShareState and SetHiveState carry the state
 * across, so that a new master can go on from it.
 */
#include "game/match/strategist/Overmind.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerConquer.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/strategist/DebugCanvasController.h"
#include "game/world/WorldBuilder.h"

namespace {

using MapRules = WorldBuilder::WorldGamePlayParameters;

// The map's rule if it is above 0, else the given value. A rule of 0 thus counts as not set: with
// conquerCollectionRate at 0 and collectionRate at 2, the result is 2.
template <class T>
T RuleOr(T MapRules::*rule, bool getDefault, T own) {
    const MapRules* map = WorldBuilder::RulesOfMap(getDefault);
    return map && map->*rule > 0 ? map->*rule : own;
}

}  // namespace

void Overmind::Describe(ClassOf<Overmind>& it) {
    it.RunsAfter<WaveManager>();
    it.Field("initialMinerals", &Overmind::initialMinerals);
    it.Field("collectionRate", &Overmind::collectionRate);
    it.Field("spawnerCost", &Overmind::spawnerCost);
    it.Field("upgradeToL2Cost", &Overmind::upgradeToL2Cost);
    it.Field("sentinelCost", &Overmind::sentinelCost);
    it.Field("strategyPeriod", &Overmind::strategyPeriod);
    it.Field("attackPeriod", &Overmind::attackPeriod);
    it.Field("spawnerCheckTimer", &Overmind::spawnerCheckTimer);
    it.Field("additionalSpawners", &Overmind::additionalSpawners);
    it.Field("maxUnits", &Overmind::maxUnits);
    it.Field("maxAttackUnits", &Overmind::maxAttackUnits);
    it.Field("maxLarvas", &Overmind::maxLarvas);
    it.Field("threatLevelDistance", &Overmind::threatLevelDistance);
    it.Field("visibleNests", &Overmind::visibleNests);
    it.Field("skipVisitedSpots", &Overmind::skipVisitedSpots);
    it.Field("attackGrowth", &Overmind::attackGrowth);
    it.Field("allowedSentinels", &Overmind::allowedSentinels);
    it.Field("nestHealth", &Overmind::nestHealth);
    it.Field("guardians", &Overmind::guardians);
    it.Field("possibleSpawnerDestinations", &Overmind::possibleSpawnerDestinations);
    it.Field("scoutPoints", &Overmind::scoutPoints);
    it.Field("probePeriod", &Overmind::probePeriod);
    it.Field("waveTemplates", &Overmind::waveTemplates);
    // Keeping the latest call is enough, since each one carries the whole state.
    it.Remote("SetHiveState", &Overmind::SetHiveState, From::Master, Kept::Latest);
    it.Remote("SetStageGoal", &Overmind::SetStageGoal, From::Master);
    it.Remote("SendAttackersNetworked", &Overmind::SendAttackersNetworked, From::Master);
}

// Doesn't go through RuleOr, since 0 is a real answer here: a map with extraInitialSpawners at 0
// gets the main nest alone, whatever additionalSpawners says.
int Overmind::GetExtraSpawners(bool getDefault) const {
    const MapRules* map = WorldBuilder::RulesOfMap(getDefault);
    return map ? map->extraInitialSpawners : additionalSpawners;
}

// The map counts in whole seconds and spawnerCheckTimer is a float, so RuleOr can't take it as the
// fallback. The 0 it gets instead marks that the map has no rule.
float Overmind::GetLarvaSpawnTimer(bool getDefault) const {
    const int seconds = RuleOr(&MapRules::larvaSpawnTime, getDefault, 0);
    return seconds > 0 ? static_cast<float>(seconds) : spawnerCheckTimer;
}

int Overmind::GetCollectionRate(bool getDefault) const {
    return RuleOr(&MapRules::conquerCollectionRate, getDefault, collectionRate);
}

// The map gives percent and the result is a share: 25 becomes 0.25.
float Overmind::GetGateProbability(bool getDefault) const {
    return RuleOr(&MapRules::counterAttack, getDefault, 25.0f) / 100;
}

int Overmind::GetMinCycles(bool getDefault) const {
    return RuleOr(&MapRules::minAttackPeriodRange, getDefault, 5);
}

int Overmind::GetMaxCycles(bool getDefault) const {
    return RuleOr(&MapRules::maxAttackPeriodRange, getDefault, 8);
}

// ---- The match

void Overmind::OnCreated() {
    if (!instance)
        instance = *this;
}

void Overmind::OnFirstFrame() {
    wavemanager = GameControllerBase::instance->waveManager;
    spawnerCounter = GetLarvaSpawnTimer(false);
    network->MasterChanged.Add(*this, &Overmind::MasterChanged);
    network->PlayerInScene.Add(*this, &Overmind::Welcome);
}

void Overmind::Think() {
    // A generated world tells only when it stands that it is for Conquer.
    if (ModeNow().isAgainstHive)
        wavemanager->externalSpawn = true;
    if (!GameControllerBase::IsRunning())
        return;
    // All networked objects go when the room or its scene does, and that is no victory.
    const bool decides =
        network->Client().IsInRoom() && network->Room().IsMaster() && !network->IsLoadingScene();
    if (ModeNow().hasNestsOfStages && decides)
        ReplaceLostNests();
    if (!ModeNow().isAgainstHive)
        return;
    // Must come before Rule, which relies on a list without null or dead nests: its helpers read
    // spawnerLevel unchecked.
    WatchNests();
    if (decides && hasBegun)
        Rule();
    else if (decides && (!WorldBuilder::instance || WorldBuilder::instance->worldLoaded))
        InitOvermind();
}

void Overmind::InitOvermind() {
    std::vector<Ref<AlienSpawner>> candidates = FindAll<AlienSpawner>(Inactive::Include);
    if (candidates.empty()) {
        LogWarning("This level has no nests, so there is no hive to conquer");
        // Else Think would come back here each frame, as hasBegun stays false without nests.
        SetEnabled(false);
        return;
    }
    resources = initialMinerals;
    attackTimer = attackPeriod;
    spawnerCounter = GetLarvaSpawnTimer(false);
    const bool isEasy = AppSettings::instance->difficulty == AppSettings::Difficulty::Easy;
    const int extraNests = std::max(GetExtraSpawners(false), 0) / (isEasy ? 2 : 1);
    // Runs once more than extraNests, for the main nest. With 3 extra on Easy, 3 / 2 gives 1, so
    // two nests wake if the level has them. mainBase is set at the end of the first round, so the
    // first nest gets state 2, and the later ones get state 1 and self-defence.
    for (int extra = extraNests; extra >= 0 && !candidates.empty(); --extra) {
        const Ref<AlienSpawner> nest = dice->Pick(candidates);
        std::erase(candidates, nest);
        if (mainBase)
            nest->SetSpawnerInSelfDefenseMode();
        nest->SetActiveSpawner();
        nest->SetSpawnerVisualState(mainBase ? 1 : 2);
        if (!mainBase)
            mainBase = nest;
    }
    for (const Ref<AlienSpawner>& unused : candidates)
        network->Destroy(unused->object);
    RefreshAttackGroups();
    // Needs mainBase, since it sorts the deposits by their distance from it.
    SurveyMineralSpots();
    ShareState();
    constexpr float SecondsToScouts = 12;
    Delay(SecondsToScouts, &Overmind::SendScouts);
}

void Overmind::Rule() {
    GameControllerBase& hub = *GameControllerBase::instance;
    // Tested before the nests, so if a gate and the last nest fall in the same frame, the gate
    // decides.
    if (std::ranges::any_of(hub.warpGates, [](const Ref<ZelvorActor>& gate) { return gate && gate->IsDead; }))
        return hub.SetGameEnded(false);
    if (spawners.empty())
        return hub.SetGameEnded(true);
    if (!mainBase)
        SelectNewMainBase();
    if (wavemanager->state != WaveManager::Spawnstate::Spawning)
        return;
    wavemanager->CountAttackUnitTypes();
    // StrategyCycle winds the timer up again. It isn't shared, so on a peer that has not ruled
    // before it is 0, and a cycle runs at once, which also works out ratioL1L2Current.
    const bool isCycleDue = (strategyTimer -= FrameTime()) <= 0;
    if (isCycleDue)
        StrategyCycle();
    AttackCycle();
    Probe();
    Expand();
    if (isCycleDue)
        ShareState();
}

// ---- Nests

void Overmind::SpawnerCreated(AlienSpawner& nest) {
    hasBegun = true;
    AddOnce(spawners, Ref<AlienSpawner>(nest));
    mostNests = std::max(mostNests, static_cast<int>(spawners.size()));
}

// Fallen nests go to a list of their own and are dealt with last. SpawnerDestroyed then sees the
// new counts, and may start an attack that sorts the spawners, which must not happen while they
// are being walked through.
void Overmind::WatchNests() {
    const auto isLost = [](const Ref<AlienSpawner>& nest) { return !nest || nest->IsDead; };
    std::vector<Ref<AlienSpawner>> lost;
    std::ranges::copy_if(spawners, std::back_inserter(lost), isLost);
    std::erase_if(spawners, isLost);
    countL2Spawners = static_cast<int>(std::ranges::count_if(
        spawners, [](const Ref<AlienSpawner>& nest) { return nest->spawnerLevel >= 2; }));
    countL1Spawners = static_cast<int>(spawners.size()) - countL2Spawners;
    for (const Ref<AlienSpawner>& nest : lost)
        SpawnerDestroyed(nest);
}

void Overmind::SpawnerDestroyed(Ref<AlienSpawner> nest) {
    constexpr float ChanceOfRevenge = 0.25f;
    if (nest == mainBase)
        mainBase = nullptr;
    if (const Ref<GameControllerConquer> conquer = object.Get<GameControllerConquer>(); conquer && nest)
        conquer->NestFell(*nest);
    // Needs a nest that still exists, for its position. When no nest is left, Rule ends the match
    // instead.
    if (!nest || spawners.empty() || !network->Room().IsMaster())
        return;
    RefreshAttackGroups();
    // A bud can't defend itself.
    const bool isLast = spawners.size() == 1 && spawners.front()->spawnerLevel >= 1;
    // The flag is set only if the nest is the last and there are guardians, as the conditions
    // before it stop the exchange otherwise. A last stand also takes the place of the chance of
    // revenge.
    if (isLast && !guardians.empty() && !std::exchange(hasMadeLastStand, true))
        MakeLastStand();
    else if (dice->Float() < ChanceOfRevenge)
        Avenge(nest->transform.Position());
}

// The first nest of the second level in list order, else the first of all. The list must not be
// empty. LaunchAt sorts it by distance to its target, so after an attack the nearest grown nest
// comes first.
void Overmind::SelectNewMainBase() {
    const auto grown =
        std::ranges::find_if(spawners, [](const Ref<AlienSpawner>& nest) { return nest->spawnerLevel >= 2; });
    mainBase = grown != spawners.end() ? *grown : spawners.front();
}

void Overmind::SpawnerReady(AlienSpawner& nest) {
    if (nest.spawnerLevel >= 1 && !nest.spawnPositions.empty())
        Hatch("BugModel2AI", nest.spawnPositions.front());
    RefreshAttackGroups();
}

// ---- Other peers

void Overmind::MasterChanged() {
    // Target and attack groups are not part of the shared state, so the new master sets them anew.
    if (!hasBegun || !network->Room().IsMaster())
        return;
    if (const Ref<SceneObject> base = SelectTarget())
        wavemanager->SetWavesTarget(base);
    RefreshAttackGroups();
}

void Overmind::ShareState() {
    // The order must match the reads in SetHiveState. An id of 0 stands for no main nest.
    Call(To::OthersBuffered, &Overmind::SetHiveState,
         ValueList{resources, currentStrategy, currentThreatLevel, cyclesToNewAttack, cyclesInDefend,
                   expansionEmergency, mainBase ? mainBase->id : 0, attackTimer, spawnerCounter, mostNests,
                   hasMadeLastStand});
}

void Overmind::SetHiveState(const ValueList& state) {
    StateReader reader(state, 0);
    const auto count = [&] {
        // The bounds leave room for later sums, so that adding to a received count doesn't
        // overflow an int.
        constexpr int Most = 1000000000;
        return std::clamp(reader.Read<int>(), -Most, Most);
    };
    resources = count();
    currentStrategy = reader.Read<Strategy>();
    currentThreatLevel = count();
    cyclesToNewAttack = count();
    cyclesInDefend = count();
    expansionEmergency = reader.Read<bool>();
    const Ref<ZelvorActor> nest = ZelvorActor::Find(reader.Read<int>());
    // Stays empty if the nest is dead or unknown here. Rule then picks another one, should this
    // peer become the master.
    mainBase = nest && !nest->IsDead ? Cast<AlienSpawner>(*nest) : nullptr;
    for (float* timer : {&attackTimer, &spawnerCounter})
        if (const float seconds = reader.Read<float>(); std::isfinite(seconds))
            *timer = seconds;
    mostNests = count();
    hasMadeLastStand = reader.Read<bool>();
    // Makes a new master go on with Rule rather than wake nests a second time.
    hasBegun = true;
}

void Overmind::Welcome(int player) {
    // The goal decides whether a stage lacks nests, so a newcomer needs the master's number in
    // case he takes over.
    if (const Ref<SpawnerController> stage = SpawnerController::OfPresentStage();
        stage && network->Room().IsMaster())
        Call(Receivers::Player(player), &Overmind::SetStageGoal, stage->stage, stage->initialSpawners);
}

void Overmind::SetStageGoal(int stage, int nests) {
    if (const Ref<SpawnerController> controller = SpawnerController::OfStage(stage); controller && nests >= 0)
        controller->initialSpawners = nests;
}

void Overmind::DebugMessage(const std::string& text) const {
    LogInfo(text);
    if (DebugCanvasController::instance)
        DebugCanvasController::instance->ShowDebugText(text);
}
