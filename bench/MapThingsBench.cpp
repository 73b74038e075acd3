/*
 * Fills maps with one kind of thing, plays each in a game of its own and prints a line of costs.
 * CostTable::Measure takes a copy of a sample map, has its caller add the things, and lowers their
 * number until CostOf reports that the map was accepted. CostOf writes the map, loads it as a solo
 * match and times the frames while it loads, stands and plays. The benchmarks differ in where the
 * kinds come from: a fixed list, or the props among the content's templates.
 */
#include <benchmark/benchmark.h>
#include <filament/Engine.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <set>
#include <stdexcept>

#include "bench/Battlefield.h"
#include "bench/LongFrames.h"
#include "bench/ShownGame.h"
#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/data/DataFolder.h"
#include "engine/network/Network.h"
#include "engine/paths/Paths.h"
#include "engine/time/WorkShare.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/world/TestMap.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapObjects.h"

// What a stranger's map can make everybody pay for: as many of one thing as a map may have, or, where that
// many are refused, as there may be. KELTARS_TEMPLATE names a single kind, and tells where its time goes.

namespace {

using ThingsOfMap = std::vector<MapRecords::WorldActor>;

/// Where a map keeps what the whole room shares.
struct RoomThing {
    const char* name;
    // Null for things that go into the map's networkActors instead of a list of its first stage.
    ThingsOfMap MapRecords::WorldStage::* ofStage;
    MapRecords::WorldActor thing;
    const char* mode = "Defense";
};

const std::vector<RoomThing>& RoomThings() {
    using Stage = MapRecords::WorldStage;
    static const std::vector<RoomThing> things{
        {"gates", &Stage::Targets, {.Type = "WarpGate"}},
        {"minerals", &Stage::MineralSpots, {}},
        {"path hints", &Stage::PathIndicators, {}},
        {"crates", nullptr, {.Type = "LootBox"}},
        {"nests", nullptr, {.Type = "Spawner", .Team = 5}},
        {"nests that wake", nullptr, {.Type = "Spawner", .Team = 5}, "Conquer"},
        {"turrets", nullptr, {.Type = "Turret"}},
        {"gates that open", nullptr, {.AddressableId = "P_E_Gate_Full_01", .Type = "AnimatedDoor"}},
        {"doors", nullptr, {.Type = "AnimatedDoor"}},
        {"energy walls", nullptr, {.AddressableId = "EnergyWall_Addr"}},
        {"shield walls", nullptr, {.AddressableId = "DestroyableShieldWall_Addr"}},
    };
    return things;
}

/// Spread over the land.
ThingsOfMap SpreadOut(MapRecords::WorldActor thing, std::size_t count) {
    ThingsOfMap things;
    thing.Scale = Vector3::One;
    for (std::size_t number = 0; number < count; ++number) {
        // Columns are 3 apart, from -36 to 36, and rows begin at -80. 850 things make 34 rows, 170
        // / 35 = 4.86 apart, so the last is at 33 * 4.86 - 80, about 80. The added 1 keeps the
        // divisor above zero for fewer than 25 things.
        thing.Position = {float(number % 25) * 3 - 36, 2,
                          float(number / 25) * 170 / float(count / 25 + 1) - 80};
        things.push_back(thing);
    }
    return things;
}

// The field seconds is in seconds, the other times are in milliseconds. Of a refused map, just the
// first two times are filled in.
struct CostOfMap {
    bool isRefused = false;
    double seconds = 0, longestBuilding = 0, standing = 0, playing = 0, longestPlaying = 0;
};

// Needs at least one time. Of an even number it takes the upper of the two in the middle: the 46th
// of 90.
double MedianOf(std::vector<double> times) {
    std::ranges::sort(times);
    return times[times.size() / 2];
}

CostOfMap CostOf(const MapRecords::World& map, bool isTold) {
    ShownGame shown;
    CostOfMap cost;
    shown.game.Do([&] {
        Paths::instance->waitsForTiles = false;  // as when somebody plays
        WriteMap(map, "things");
        AppSettings::instance->PrepareSoloMatch("WorldBuilder");
        AppSettings::instance->SetGameConfig(map.mainGameMode);
        network->Client().SetRoomProperties({RoomKeys::MapUID.Is("things")});
        network->LoadScene("WorldBuilder");
    });
    const double start = ThreadSeconds();
    // Ends when the world and the player's character are there, or when the map was refused.
    // isInMap remembers that a WorldBuilder has existed: without it, the frames before there is
    // one could pass for a return to the menu.
    for (bool isThere = false, isInMap = false; !isThere && !cost.isRefused;) {
        const double startOfFrame = ThreadSeconds();
        shown.game.Step(FrameTime);
        cost.longestBuilding = std::max(cost.longestBuilding, (ThreadSeconds() - startOfFrame) * 1000);
        shown.game.Do([&] {
            isThere = IsWorldLoaded() && ZelvorCharacter::Local();
            // Back in the menu.
            cost.isRefused = isInMap && !WorldBuilder::instance && !network->IsLoadingScene();
            isInMap |= bool(WorldBuilder::instance);
        });
    }
    cost.seconds = ThreadSeconds() - start;
    if (cost.isRefused)
        return cost;
    const auto run = [&](int frames) {
        std::vector<double> times;
        for (int frame = 0; frame < frames; ++frame)
            times.push_back(shown.Step());
        return times;
    };
    // These frames are thrown away, so that what loading leaves to do weighs less on the median.
    run(45);
    cost.standing = MedianOf(run(90));
    shown.game.Do([] { GameControllerBase::instance->StartGameBase(); });
    const std::vector<double> times = run(450);
    // The median leaves out the first 250 frames after the start; longestPlaying takes all 450, so
    // a stumble at the start shows there.
    cost.playing = MedianOf({times.end() - 200, times.end()});
    cost.longestPlaying = *std::ranges::max_element(times);
    if (isTold) {
        // With a limit of 0 it remembers each frame that took any time, so the causes are counted
        // over the whole run and not just for slow frames. The wait for the driver stays outside
        // Run.
        LongFrames frames(0);
        for (int frame = 0; frame < 60; ++frame) {
            shown.renderer.Library().flushAndWait();
            frames.Run([&] { shown.game.Step(FrameTime); });
        }
        std::printf("%s\n", frames.Told(3).c_str());
    }
    return cost;
}

class CostTable {
public:
    CostTable() {
        std::printf("%-24s %6s %9s %9s %9s %9s %9s\n", "as many as there may be", "count", "s to load",
                    "worst ms", "stands ms", "plays ms", "worst ms");
    }

    void Measure(const std::string& name, std::size_t count,
                 const std::function<void(MapRecords::World& map, std::size_t count)>& add) {
        const char* only = std::getenv("KELTARS_TEMPLATE");
        // A refused count loses a third and is tried again: 850, 566, 377, 251 and so on down to
        // 0, where the things can't be the reason and it throws. The count printed is the first
        // one accepted, so the true limit may lie up to half as high again. With KELTARS_TEMPLATE
        // set, other names skip the loop and print nothing.
        for (; !only || name == only; count = count * 2 / 3) {
            MapRecords::World map = sample;
            add(map, count);
            const CostOfMap cost = CostOf(map, only);
            if (cost.isRefused && count == 0)
                throw std::runtime_error("The map is refused without any " + name);
            if (cost.isRefused)
                continue;
            std::printf("%-24s %6zu %9.1f %9.0f %9.2f %9.2f %9.1f\n", name.c_str(), count, cost.seconds,
                        cost.longestBuilding, cost.standing, cost.playing, cost.longestPlaying);
            std::fflush(stdout);
            worst = std::max(worst, cost.playing);
            return;
        }
    }

    double worst = 0;
    MapRecords::World sample;
};

void RoomThingsOfMaps(benchmark::State& state) {
    constexpr std::size_t MostRoomThings = 850;
    CostTable table;
    // ReadMap gets a game to run in, which is gone at the end of this statement, before CostOf
    // makes its own.
    ShownGame().game.Do([&] { table.sample = ReadMap(SampleMap(1)); });
    for ([[maybe_unused]] auto round : state) {
        // The sample by itself, to compare the others with. With a count of 0, a refusal throws at
        // once.
        table.Measure("nothing", 0, [](MapRecords::World&, std::size_t) {});
        for (const RoomThing& kind : RoomThings())
            table.Measure(kind.name, MostRoomThings, [&](MapRecords::World& map, std::size_t count) {
                ThingsOfMap& list = kind.ofStage ? map.stages.front().*kind.ofStage : map.networkActors;
                std::ranges::copy(SpreadOut(kind.thing, count), std::back_inserter(list));
                map.mainGameMode = kind.mode;
            });
    }
    state.counters["worst_ms"] = table.worst;
}
BENCHMARK(RoomThingsOfMaps)->Iterations(1)->Unit(benchmark::kSecond);

/// Props that have the same components cost alike: of each such kind, the one with the most of them.
std::vector<std::string> KindsOfProps() {
    struct Kind {
        std::string name;
        std::size_t components = 0;
    };
    // The key is the set of class names, without repeats. Two props with 3 and 5 components of the
    // same two classes share an entry, and the one with 5 stays; of equals, the first one found.
    std::map<std::set<std::string>, Kind> kinds;
    for (const auto& [name, file] : Game::Current()->content.Templates())
        if (const Ref<SceneObject> prop = PropOfMaps(name)) {
            std::set<std::string> classes;
            const std::vector<Ref<Component>> components = prop->GetAllBelow<Component>();
            for (const Ref<Component>& component : components)
                classes.insert(component->Class().Name());
            if (Kind& kind = kinds[classes]; kind.components < components.size())
                kind = {name, components.size()};
        }
    std::vector<std::string> names;
    for (const auto& [classes, kind] : kinds)
        names.push_back(kind.name);
    return names;
}

void PropsOfMaps(benchmark::State& state) {
    CostTable table;
    std::vector<std::string> kinds;
    ShownGame().game.Do([&] {
        table.sample = ReadMap(SampleMap(1));
        kinds = KindsOfProps();
    });
    for ([[maybe_unused]] auto round : state)
        for (const std::string& name : kinds)
            table.Measure(name, MapLimits::Props, [&](MapRecords::World& map, std::size_t count) {
                // Replaces the sample's own list instead of adding to it, so that count is the
                // whole number in it.
                map.standardActors = SpreadOut({.AddressableId = name, .isAddressable = true}, count);
            });
    state.counters["worst_ms"] = table.worst;
}
BENCHMARK(PropsOfMaps)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
