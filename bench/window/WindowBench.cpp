/*
 * Measures how fast real scenes draw. Each benchmark makes a Player, which owns a game with its
 * window and a temporary data folder, brings it to a scene, lets it play until things have settled
 * and hands it to Measure. Measure warms up, plays on for a fixed stretch of real time and works
 * out its counters from the differences in drawn frames and processor time. Whatever touches the
 * game's own objects runs inside Player::Do, so that this game is the current one.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <string>

#include "engine/content/Scenes.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/scenery/GameScreen.h"
#include "game/Classes.h"
#include "game/Station.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/beginning/NewLand.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/draft/MapDraft.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/menu/MainMenuController.h"
#include "game/world/map/MapFolder.h"

// Frames a second in a real window of 1280 x 720, with whatever this machine draws with, and what each takes
// of all its processors together.

namespace {

class Player {
public:
    explicit Player(Quality::Shadows shadows) : shadows(shadows) {}

    void Do(const std::function<void()>& work) { station.game.Do(work); }

    int DrawnFrames() {
        int count = 0;
        Do([&] { count = gameScreen->drawnFrames; });
        return count;
    }

    // Plays by the steady clock and not by counted frames, so a slow machine gets fewer frames in
    // the same time. The end is looked at between frames, so the last frame may run past it.
    void Play(double seconds) {
        using Time = std::chrono::steady_clock;
        const Time::time_point end =
            Time::now() + std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(seconds));
        while (Time::now() < end) {
            // Set before each step and not just once, so that it holds even if a scene or the
            // settings have put another value there.
            Do([&] { gameScreen->quality.shadows = shadows; });
            station.AwaitFrame();
            station.Step();
        }
    }

private:
    // Declared before the station, which takes its path: the folder has to exist first and to go
    // last.
    TemporaryFolder data;
    Quality::Shadows shadows;
    Station station{
        {.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}, 1280, 720};
};

// Needs a scene that already runs. The warm-up plays whole seconds until 60 more frames are drawn:
// at 25 frames a second the count stands at 25, 50 and 75, so it ends after the third.
void Measure(benchmark::State& state, Player& player) {
    // The first frames wait for models and for the driver.
    for (const int first = player.DrawnFrames(); player.DrawnFrames() < first + 60;)
        player.Play(1);
    for ([[maybe_unused]] auto round : state) {
        constexpr int Seconds = 8;
        const int before = player.DrawnFrames();
        // Processor time of the whole process, so threads that work side by side add up and a
        // frame may cost more milliseconds than it lasts.
        const std::clock_t start = std::clock();
        player.Play(Seconds);
        // A double, so that the divisions below keep their fractions. With 480 frames in 8 seconds
        // and 9.6 seconds of processor time, the counters show 60 frames a second and 20 ms a
        // frame.
        const double frames = player.DrawnFrames() - before;
        state.counters["frames/s"] = frames / Seconds;
        state.counters["processors, ms a frame"] =
            double(std::clock() - start) * 1000 / CLOCKS_PER_SEC / frames;
    }
}

void Window(benchmark::State& state, const char* scene, Quality::Shadows shadows) {
    Player player(shadows);
    player.Do([&] { Game::Current()->scenes.Load(scene); });
    player.Play(15);  // until armies have met
    Measure(state, player);
}
// The second argument names the case, the rest goes to Window. One iteration is enough, since a
// round of Measure already averages over 8 seconds.
BENCHMARK_CAPTURE(Window, Battle, "gallery/look", Quality::Shadows::Low)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
// The same scene as Battle, so the difference between the two is what shadows cost.
BENCHMARK_CAPTURE(Window, BattleWithoutShadows, "gallery/look", Quality::Shadows::None)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Window, Hangar, "MainMenu", Quality::Shadows::Low)->Iterations(1)->Unit(benchmark::kSecond);

/// Beside the plain hangar: all worlds, their ships and the stars around them.
void WindowGalaxy(benchmark::State& state) {
    Player player(Quality::Shadows::Low);
    player.Do([] { Game::Current()->scenes.Load("MainMenu"); });
    player.Play(3);
    // The menu has had 3 seconds to come up, as its controller is used here without a check. The
    // levels are completed before the tab opens, so that it finds them so.
    player.Do([] {
        for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
            if (level.campaignLevel && level.planet == "Titan")
                AppSettings::instance->SetLevelCompleted(level.mapName, "Normal");
        MainMenuController::instance->OpenTab(MainMenuController::Section::Campaign, "Galaxy");
    });
    player.Play(12);
    Measure(state, player);
}
BENCHMARK(WindowGalaxy)->Iterations(1)->Unit(benchmark::kSecond);

/// How many seconds it took to load.
double Enter(Player& player, const char* level) {
    player.Do([] { Game::Current()->scenes.Load("MainMenu"); });
    player.Play(1);
    player.Do([=] {
        AppSettings::instance->PrepareSoloMatch(level);
        network->LoadScene(level);
    });
    // Counts from after the request, so whatever LoadScene does within its own call is not
    // included.
    const auto start = std::chrono::steady_clock::now();
    // Looks every 0.05 seconds and plays once more after the last look, so the result is coarse by
    // about that much.
    for (bool isThere = false; !isThere; player.Play(0.05))
        player.Do([&] {
            // The end of loading alone is not enough: the local character must be there and the
            // screen complete too.
            isThere = !network->IsLoadingScene() && ZelvorCharacter::Local() && gameScreen->isComplete;
        });
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// The first waves, on Normal.
void WindowMission(benchmark::State& state) {
    Player player(Quality::Shadows::Low);
    Enter(player, "DesertIntro");
    player.Do([] { GameControllerBase::instance->StartGameBase(); });
    player.Play(30);
    Measure(state, player);
}
BENCHMARK(WindowMission)->Iterations(1)->Unit(benchmark::kSecond);

/// What a player sees who has just arrived.
const bool areLevelsRegistered = [] {
    // Runs while this constant is initialized, before main, so that the benchmarks are known when
    // the library starts. The inner lambda copies the pointer to the name, since the loop variable
    // is long gone when the benchmark runs.
    for (const char* level :
         {CoreSceneLoader::RescueIntroScene, "DesertIntro", "DesertProtect", "Desert", "DesertProtectVuxo",
          "SnowCaves", "SnowHill", "SnowProtect", "SnowRescue", "ZephyrShield", "PerovskiteMountains",
          "ZephyrTemple", "ZephyrCore", "Quarry", "Icefield", "Frontier", "Derelict"})
        benchmark::RegisterBenchmark((std::string("Long/WindowLevel/") + level).c_str(),
                                     [=](benchmark::State& state) {
                                         Player player(Quality::Shadows::Low);
                                         state.counters["loading, s"] = Enter(player, level);
                                         player.Play(5);
                                         Measure(state, player);
                                     })
            ->Iterations(1)
            ->Unit(benchmark::kSecond);
    return true;
}();

/// All its stations, from the door.
void WindowTrainingHall(benchmark::State& state) {
    Player player(Quality::Shadows::Low);
    Enter(player, "Tutorial");
    player.Play(5);
    Measure(state, player);
}
BENCHMARK(WindowTrainingHall)->Iterations(1)->Unit(benchmark::kSecond);

/// A new map on its table.
void WindowEditor(benchmark::State& state) {
    Player player(Quality::Shadows::Low);
    player.Do([] { Game::Current()->scenes.Load("MainMenu"); });
    player.Play(1);
    player.Do([] {
        MapRecords::World map = NewMap(GameType::Defense, "New", "Desert");
        // The UID ties the steps together: the land is stored under it, and the editor then opens
        // the map by it.
        PlaceForOwnMap(map.UID)(ShapeNewLand(map, 1));
        EditOwnMap(map.UID);
    });
    for (bool isThere = false; !isThere; player.Play(0.5))
        player.Do([&] {
            // The instance is tested first, as there may be no draft yet while the editor loads.
            isThere = MapDraft::instance && MapDraft::instance->IsOpen() && ZelvorCharacter::Local();
        });
    player.Play(5);
    Measure(state, player);
}
BENCHMARK(WindowEditor)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
