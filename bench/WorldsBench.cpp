#include <benchmark/benchmark.h>
#include <filament/Engine.h>

#include <chrono>
#include <fstream>

#include "bench/Battlefield.h"
#include "bench/ShownGame.h"
#include "engine/content/Content.h"
#include "engine/data/DataFolder.h"
#include "engine/maths/Random.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/paths/Paths.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "engine/time/WorkShare.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/world/TestMap.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

// For each level: the seconds from the hangar to its first picture, the longest frame on the way, the most
// that the game's own thread works in one, what a picture from its starting place takes of that thread, and
// the most triangles that it shows from any of its starting places and lanes, to any side. The driver paints
// nothing (see LookBench.cpp).

namespace {

using Watch = std::chrono::steady_clock;
constexpr int Width = 1280, Height = 720;

double SecondsSince(Watch::time_point start) {
    return std::chrono::duration<double>(Watch::now() - start).count();
}

/// The first sample on the largest ground, with as many props as a map may have.
void WriteLargestMap(DataFolder& files) {
    MapRecords::World map = ReadMap(SampleMap(1));
    map.terrain = {.size = 5};
    map.standardActors.clear();
    Random random(1);
    while (map.standardActors.size() < MapLimits::Props)
        map.standardActors.push_back({.AddressableId = random.Float() < 0.5f ? "CliffA" : "CliffB",
                                      .Position = {random.Float(-178, 178), -1, random.Float(-358, 358)},
                                      .Rotation = {0, random.Float(0, 360), 0}});
    files.Write("largest/largest.txt", MapRecords::World::ToJSON(map));
}

std::size_t MostTriangles(SceneView& view, Camera& camera) {
    std::vector<Ref<SceneObject>> places = GameControllerBase::instance->playerSpawnLocationsA;
    for (const AttackGroup& lane : GameControllerBase::instance->waveManager->attackGroups)
        places.insert(places.end(), lane.spawnPoint.begin(), lane.spawnPoint.end());
    std::size_t most = 0;
    for (const Ref<SceneObject>& place : places)
        for (int turn = 0; turn < 360; turn += 45) {
            camera.transform.SetPlace(place->transform.Position() + Vector3::Up * 1.7f,
                                      Quaternion::Euler(0, float(turn), 0));
            most = std::max(most, view.CountTriangles(camera, Width, Height));
        }
    return most;
}

/// The median, once the drawing commands have been through all of their memory, which is new at first.
double DrawingSeconds(ShownGame& shown) {
    std::vector<double> times;
    while (times.size() < 300) {
        shown.renderer.Library().flushAndWait();
        const double start = ThreadSeconds();
        shown.view->Present();
        times.push_back(ThreadSeconds() - start);
    }
    times.erase(times.begin(), times.end() - 100);
    std::ranges::sort(times);
    return times[times.size() / 2];
}

void MeasureWorld(benchmark::State& state, const std::string& scene) {
    ShownGame shown;
    Game& game = shown.game;

    // The loading screen comes up before a level is loaded.
    game.Do([] {
        Paths::instance->waitsForTiles = false;  // as when somebody plays
        CoreSceneLoader::instance->ShowLoadingScreen();
    });
    for (int frame = 0; frame < 45; ++frame)
        game.Step(FrameTime);

    double longestFrame = 0, longestWork = 0;
    for (auto _ : state) {
        game.Do([&] {
            WriteLargestMap(game.files);
            AppSettings::instance->PrepareSoloMatch(scene);
            network->Client().SetRoomProperties({RoomKeys::MapUID.Is("largest"), RoomKeys::Seed.Is(7)});
            network->LoadScene(scene);
        });
        for (bool isThere = false; !isThere;) {
            const Watch::time_point start = Watch::now();
            const double startOfWork = ThreadSeconds();
            game.Step(FrameTime);
            longestFrame = std::max(longestFrame, SecondsSince(start));
            longestWork = std::max(longestWork, ThreadSeconds() - startOfWork);
            game.Do([&] {
                isThere = !network->IsLoadingScene() && gameScreen->isComplete &&
                          (!WorldBuilder::instance || WorldBuilder::instance->worldLoaded);
            });
        }
        game.Do([&] { shown.view->Picture(*Camera::Main(), 64, 64); });
    }
    state.counters["longest frame s"] = longestFrame;
    state.counters["most work in a frame ms"] = longestWork * 1000;

    game.Do([&] {
        const Ref<Camera> camera = CreateEmpty("Eye", {.position = Camera::Main()->transform.Position(),
                                                       .rotation = Camera::Main()->transform.Rotation()})
                                       ->Add<Camera>();
        camera->target = std::make_shared<LiveTexture>(Image(Width, Height));
        state.counters["drawing ms"] = DrawingSeconds(shown) * 1000;
        state.counters["triangles"] = double(MostTriangles(*shown.view, *camera));
    });
}

[[maybe_unused]] const bool areWorldsKnown = [] {
    const Content content(CONTENT_FOLDER);
    for (const auto& [scene, file] : content.Scenes()) {
        std::ifstream stream(file);
        const std::string text(std::istreambuf_iterator<char>(stream), {});
        if (text.find("\"LevelPlan\"") != std::string::npos ||
            text.find("\"Map match\"") != std::string::npos)
            benchmark::RegisterBenchmark(("Worlds/" + scene).c_str(), MeasureWorld, scene)
                ->Iterations(1)
                ->UseRealTime()
                ->Unit(benchmark::kSecond);
    }
    return true;
}();

}  // namespace
