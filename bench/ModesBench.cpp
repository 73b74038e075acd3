/*
 * Measures a match of bots twice: first whole frames as the watcher's game steps through them,
 * then, in a second match, nothing but the mode's own Play in a loop. The first part reports a
 * percentile and a number of units, the second an average.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "game/match/modes/BasesMode.h"
#include "game/units/testing/BotMatch.h"

namespace {

double MillisecondsOf(const auto& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

/// Seven bots with their units, in the minute after each has bought four.
void ModesSupremacy(benchmark::State& state) {
    // A minute in steps of 1/90 s: 5400 frames.
    constexpr int Frames = 60 * 90;
    BotMatch match("Icefield", "Supremacy", 7);
    for (int purchase = 0; purchase < 4; ++purchase)
        match.Hurry();
    match.Play(10);

    std::vector<double> frames;
    for (auto _ : state)
        while (frames.size() < Frames && match.watcher.Ask(GameControllerBase::IsRunning))
            frames.push_back(MillisecondsOf([&] { match.watcher.game.Get().Step(1 / 90.0f); }));
    // Fewer than 1350 frames say too little, and with none at all the index below would have
    // nothing to point at.
    if (frames.size() < Frames / 4)
        return state.SkipWithError("The match has ended too early");
    std::ranges::sort(frames);
    // Of 5400 sorted frames this is the one at index 5346, so the 53 longest don't count.
    state.counters["99 of 100 under, ms"] = frames[frames.size() * 99 / 100];
    state.counters["units"] = match.Play(11).mostUnits;

    // In a match of its own, which nobody wins meanwhile.
    BotMatch calm("Icefield", "Supremacy", 7);
    calm.watcher.game.Do([&] {
        state.counters["mode, ms a frame"] = MillisecondsOf([] {
                                                 for (int frame = 0; frame < Frames; ++frame)
                                                     MatchMode::played->Play();
                                             }) /
                                             Frames;
    });
}
BENCHMARK(ModesSupremacy)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
