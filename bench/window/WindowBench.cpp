#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "engine/content/Scenes.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/scenery/GameScreen.h"
#include "game/Classes.h"
#include "game/Station.h"

// Frames a second in a real window of 1280 x 720, with whatever this machine draws with.

namespace {

void Window(benchmark::State& state, const char* scene, Quality::Shadows shadows) {
    using Time = std::chrono::steady_clock;
    const TemporaryFolder data;
    Station station({.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()},
                    1280, 720);
    station.game.Do([&] { station.game.scenes.Load(scene); });
    const auto drawn = [&] {
        int count = 0;
        station.game.Do([&] { count = gameScreen->drawnFrames; });
        return count;
    };
    const auto frames = [&](int seconds) {
        const int before = drawn();
        for (Time::time_point last = Time::now(), end = last + std::chrono::seconds(seconds); last < end;) {
            station.game.Do([&] { gameScreen->quality.shadows = shadows; });
            station.AwaitFrame();
            std::this_thread::sleep_until(last + std::chrono::microseconds(1'000'000 / 90));
            const Time::time_point now = Time::now();
            station.Step(std::chrono::duration<float>(now - std::exchange(last, now)).count());
        }
        return double(drawn() - before) / seconds;
    };
    frames(6);
    for ([[maybe_unused]] auto round : state)
        state.counters["frames/s"] = frames(8);
}
BENCHMARK_CAPTURE(Window, Battle, "gallery/look", Quality::Shadows::Low)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Window, BattleWithoutShadows, "gallery/look", Quality::Shadows::None)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Window, Hangar, "MainMenu", Quality::Shadows::Low)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
