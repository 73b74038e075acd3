/*
 * Measures how long single frames take in four places of the game: the galaxy tab, the training
 * hall, the first battle and the map editor. Each benchmark builds its own ShownGame, brings it to
 * the place and hands it to Stay, which steps it frame by frame and reports the spread of the
 * times as counters. What changes the game's state goes through game.Do, while Step moves it on by
 * a frame.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <vector>

#include "bench/ShownGame.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/beginning/NewLand.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/draft/MapDraft.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/menu/MainMenuController.h"
#include "game/world/map/MapFolder.h"

// Half a minute in a place from the moment when one can do something: what the game's own thread works in a
// frame, in milliseconds.

namespace {

void Stay(benchmark::State& state, ShownGame& shown) {
    constexpr int Frames = 2700;
    std::vector<double> times;
    // Each benchmark is registered with Iterations(1). The vector outlives the rounds, so a
    // further round would find it full and add no frames.
    for ([[maybe_unused]] auto round : state)
        while (times.size() < Frames)
            times.push_back(shown.Step());
    std::ranges::sort(times);
    state.counters["median ms"] = times[Frames / 2];
    // Index 2700 * 99 / 100 = 2673 in the sorted times, so 26 frames come after it; the median is
    // index 1350.
    state.counters["99 of 100 under, ms"] = times[Frames * 99 / 100];
    state.counters["longest ms"] = times.back();
}

void PlacesGalaxy(benchmark::State& state) {
    ShownGame shown;
    shown.game.Do([] {
        // Sets the campaign levels of Titan as completed before the tab opens, so that the galaxy
        // is shown with that progress.
        for (const AppSettings::LevelsData& level : AppSettings::instance->levels)
            if (level.campaignLevel && level.planet == "Titan")
                AppSettings::instance->SetLevelCompleted(level.mapName, "Normal");
        MainMenuController::instance->OpenTab(MainMenuController::Section::Campaign, "Galaxy");
    });
    Stay(state, shown);
}
BENCHMARK(PlacesGalaxy)->Iterations(1)->Unit(benchmark::kSecond);

void PlacesTrainingHall(benchmark::State& state) {
    ShownGame shown;
    shown.Enter("Tutorial");
    Stay(state, shown);
}
BENCHMARK(PlacesTrainingHall)->Iterations(1)->Unit(benchmark::kSecond);

void PlacesFirstBattle(benchmark::State& state) {
    ShownGame shown;
    shown.Enter(CoreSceneLoader::RescueIntroScene);
    Stay(state, shown);
}
BENCHMARK(PlacesFirstBattle)->Iterations(1)->Unit(benchmark::kSecond);

void PlacesEditor(benchmark::State& state) {
    ShownGame shown;
    shown.game.Do([] {
        MapRecords::World map = NewMap(GameType::Defense, "New", "Desert");
        PlaceForOwnMap(map.UID)(ShapeNewLand(map, 1));
        EditOwnMap(map.UID);
    });
    // The editor opens over several frames, so the game is stepped until the draft exists and says
    // it is open. These frames are not among the measured ones.
    for (bool isOpen = false; !isOpen;) {
        shown.Step();
        shown.game.Do([&] { isOpen = MapDraft::instance && MapDraft::instance->IsOpen(); });
    }
    Stay(state, shown);
}
BENCHMARK(PlacesEditor)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
