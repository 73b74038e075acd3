/*
 * Sends out larvae, tells them where to settle, and decides whether they may build a nest there.
 * Expand does so for Conquer and ReplaceLostNests for stages; both wait on spawnerCounter and end
 * in SpawnWorm, which hatches a larva at a random nest that can breed. A larva then gets its goal
 * from GetDestination and its permission from CanSpawnSpawner, which in Conquer also takes the
 * payment. The choice of goals rests on a survey of deposits, made once and checked against the
 * living nests at each request.
 */
#include <algorithm>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/actors/hive/SpawnerMineralExtractor.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/strategist/Overmind.h"
#include "game/world/WorldBuilder.h"

namespace {

/// Ground and props are in nobody's way.
template <class T>
std::vector<Ref<T>> StandingWithin(float radius, Vector3 place) {
    // Lists a thing once for each of its colliders in the sphere. The callers ask just whether the
    // list is empty or all of it fits, so repeats change nothing.
    std::vector<Ref<T>> found;
    for (const Ref<Collider>& collider : physics->InSphere(place, radius))
        if (const Ref<T> one = collider->object.GetAbove<T>())
            found.push_back(one);
    return found;
}

bool SuitsAStage(Vector3 place) {
    constexpr float Room = 10;
    // A place without deposits passes, since all_of is true for an empty list. One used-up deposit
    // within 10 m rules it out.
    return StandingWithin<AlienSpawner>(Room, place).empty() &&
           std::ranges::all_of(StandingWithin<MineralSource>(Room, place),
                               [](const Ref<MineralSource>& spot) { return spot->currentResources > 0; });
}

/// None when the stage has all the nests that it is to have.
Ref<SpawnerController> StageThatLacksNests(const WaveManager& waves) {
    const Ref<SpawnerController> stage = SpawnerController::OfPresentStage();
    return stage && waves.pendingSpawners < stage->initialSpawners ? stage : nullptr;
}

/// From the fall of a nest until the first larva leaves to replace it, and between two of them. Newcomers
/// need minutes for each nest, and would never come to the last one. A map may have a pace of its own.
float SecondsOfGrace() {
    using enum AppSettings::Difficulty;
    constexpr float EnoughForNewcomers = 8 * 60;
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    const auto* const map = WorldBuilder::RulesOfMap(false);
    const bool isGentle = difficulty == Easy || difficulty == Normal;
    // 480 seconds on Easy and Normal, unless the map has a larvaSpawnTime above 0; otherwise 0,
    // which leaves the pace to spawnerCounter.
    return isGentle && !(map && map->larvaSpawnTime > 0) ? EnoughForNewcomers : 0;
}

}  // namespace

// ---- Sending them out

void Overmind::Expand() {
    // The counter comes last in the condition, so it stands still while there are no waves or the
    // cap of larvae is reached.
    if (wavemanager->waves.empty() || wavemanager->larvas >= LarvaCap() ||
        (spawnerCounter -= FrameTime()) > 0)
        return;
    SpawnWorm(spawners);
    // The multiplier counts at the moment of sending, so an emergency doesn't shorten a wait that
    // has begun. With 60 seconds, two players and an emergency, the next wait is 60 / (1.5 * 3),
    // about 13 seconds.
    spawnerCounter = GetLarvaSpawnTimer(false) / GetSpawnerCheckMultiplier();
}

void Overmind::ReplaceLostNests() {
    if (wavemanager->state != WaveManager::Spawnstate::Spawning)
        return;
    // Runs on while no nest is lacking, so it has often passed 0 when one falls. Then the grace
    // alone holds the larva back.
    spawnerCounter -= FrameTime();
    const Ref<SpawnerController> stage = StageThatLacksNests(*wavemanager);
    secondsOfLack = stage ? secondsOfLack + FrameTime() : 0;
    if (!stage || spawnerCounter > 0 || secondsOfLack < SecondsOfGrace())
        return;
    spawnerCounter = GetLarvaSpawnTimer(false);
    // Starts the grace again for the next larva: with a timer of 60 and a grace of 480 seconds,
    // the longer one sets the pace.
    secondsOfLack = 0;
    SpawnWorm(stage->spawners);
}

int Overmind::LarvaCap() const {
    const float minutes = GameControllerBase::instance->gameDuration / 60;
    // With maxLarvas at 10: 10 at first, 5 from the tenth minute, 1 from the twentieth.
    return minutes >= 20 ? 1 : minutes >= 10 ? maxLarvas / 2 : maxLarvas;
}

float Overmind::GetSpawnerCheckMultiplier() const {
    const std::size_t players = network->Room().Players().size();
    return (players <= 1 ? 1 : players == 2 ? 1.5f : 2) * (expansionEmergency ? 3 : 1);
}

// Takes the list by value because it strikes out nests that can't breed, and Expand passes the
// hive's own spawners.
void Overmind::SpawnWorm(std::vector<Ref<AlienSpawner>> mothers) {
    if (hasMadeLastStand)
        return;
    const bool budsBreed = ModeNow().hasNestsOfStages;
    std::erase_if(mothers, [&](const Ref<AlienSpawner>& nest) {
        return !nest || nest->IsDead || !nest->spawnerIsEnabled || (nest->spawnerLevel < 1 && !budsBreed);
    });
    if (mothers.empty())
        return;
    // Nothing can walk where the nest itself stands.
    const AlienSpawner& mother = *dice->Pick(mothers);
    Hatch("Gastarias", mother.spawnPositions.empty() ? Ref<SceneObject>(mother.object)
                                                     : dice->Pick(mother.spawnPositions));
}

void Overmind::SendScouts() {
    const Wave& wave = wavemanager->CurrentWave();
    for (const Ref<SceneObject>& point : scoutPoints)
        if (!wave.enemyTypes.empty())
            Hatch(wave.enemyTypes.front(), point);
}

void Overmind::Hatch(const std::string& kind, Ref<SceneObject> point) {
    // Aliens hatched here belong to no wave, so each is entered in the count one by one.
    ++wavemanager->pendingToKill;
    wavemanager->SpawnEnemy(kind, point, nullptr, false);
}

// ---- Where they go

Ref<SceneObject> Overmind::GetDestination(Vector3 larva) {
    if (!possibleSpawnerDestinations.empty())
        return dice->Pick(possibleSpawnerDestinations);
    // InitOvermind makes the survey on the master that starts a Conquer match. With stages, or
    // after a change of master, the first larva to ask brings it about.
    if (mineralSpots.empty())
        SurveyMineralSpots();
    const float chanceOfAny = ClosestMineralSpotsCaptured() ? 0.3f : 0.1f;
    // The random pick below doesn't look at visitedSpots, so skipVisitedSpots rules it out
    // altogether. Otherwise one larva in ten goes to a random free deposit, and three in ten once
    // the closest ones are taken.
    if (skipVisitedSpots || dice->Float() > chanceOfAny)
        return GetClosestUncontrolledMineralSpot(larva);
    std::vector<Ref<MineralSource>> targetMineralSpots = mineralSpots;
    std::erase_if(targetMineralSpots, [&](const Ref<MineralSource>& spot) { return !IsFree(spot); });
    return targetMineralSpots.empty() ? nullptr : Ref<SceneObject>(dice->Pick(targetMineralSpots)->object);
}

void Overmind::SurveyMineralSpots() {
    constexpr std::size_t NearTheMainBase = 4;
    mineralSpots = FindAll<MineralSource>();
    const Vector3 home = (mainBase ? mainBase->transform : transform).Position();
    // The order matters below: the first four free deposits become the closest ones. They stay so
    // even if the main nest changes later.
    std::ranges::sort(mineralSpots, {}, [&](const Ref<MineralSource>& spot) {
        return Distance(spot->transform.Position(), home);
    });
    closestMineralSpots.clear();
    for (const Ref<MineralSource>& spot : mineralSpots)
        if (closestMineralSpots.size() < NearTheMainBase && IsFree(spot))
            closestMineralSpots.push_back(spot);
}

bool Overmind::IsFree(const Ref<MineralSource>& spot) const {
    return spot && spot->currentResources > 0 &&
           std::ranges::none_of(spawners, [&](const Ref<AlienSpawner>& nest) {
               // A deposit counts as taken as soon as a nest in the list has it among its sources,
               // so it is free again when that nest is struck off.
               return nest && Contains(nest->object.Get<SpawnerMineralExtractor>()->availableSources, spot);
           });
}

bool Overmind::ClosestMineralSpotsCaptured() const {
    return std::ranges::none_of(closestMineralSpots,
                                [&](const Ref<MineralSource>& spot) { return IsFree(spot); });
}

Ref<SceneObject> Overmind::GetClosestUncontrolledMineralSpot(Vector3 position) {
    Ref<SceneObject> closest = object;
    float least = INFINITY;
    for (const Ref<MineralSource>& spot : mineralSpots) {
        // visitedSpots stays empty unless skipVisitedSpots is set, see MineralSourcesCaptured.
        if (!IsFree(spot) || Contains(visitedSpots, spot))
            continue;
        if (const float distance = Distance(spot->transform.Position(), position); distance < least) {
            least = distance;
            closest = spot->object;
        }
    }
    return closest;
}

void Overmind::MineralSourcesCaptured(const std::vector<Ref<MineralSource>>& sources) {
    if (skipVisitedSpots)
        for (const Ref<MineralSource>& source : sources)
            AddOnce(visitedSpots, source);
}

// Not a mere question: in Conquer each yes takes spawnerCost, so ask once for each nest that is
// really built.
bool Overmind::CanSpawnSpawner(Vector3 larva) {
    constexpr float Room = 8, MostSmallNestsForALargeOne = 4;
    if (ModeNow().hasNestsOfStages)
        return StageThatLacksNests(*wavemanager) && SuitsAStage(larva);
    if (!ModeNow().isAgainstHive)
        return true;
    // Or who has beaten it would chase new nests for as long again.
    if (hasMadeLastStand)
        return false;
    const bool canAfford = resources >= spawnerCost && ratioL1L2Current <= MostSmallNestsForALargeOne;
    // An emergency overrides both price and ratio, but not the 8 m between nests. With 50 minerals
    // and a cost of 200, resources drop to -150.
    if ((!canAfford && !expansionEmergency) || !StandingWithin<AlienSpawner>(Room, larva).empty())
        return false;
    DebugMessage("Overmind - Building spawner");
    resources -= spawnerCost;
    ShareState();
    return true;
}
