/*
 * Plays each match to its end or its time limit in one iteration and gathers the outcomes in the
 * row's counters.
 */
#include <benchmark/benchmark.h>

#include "game/units/testing/BotMatch.h"

// Whole matches of six bots, each with another seed: whether they end, how the sides fare, and whether any
// bot gets stuck.

namespace {

void BotMatches(benchmark::State& state, const char* level, const char* mode) {
    constexpr int LongestMatch = 30 * 60;
    // SEED=10 makes the first match use 11, the next 12 and so on; without it they start at 1.
    // That way a single match can be played again.
    int seed = getenv("SEED") ? atoi(getenv("SEED")) : 0;
    for (auto _ : state) {
        const BotMatch::Outcome outcome = BotMatch(level, mode, 6, ++seed).Play(LongestMatch);
        // These are sums over the row's matches, while the longest standstill below is the maximum
        // of them.
        state.counters["ended"] += outcome.hasEnded;
        state.counters["won by the first side"] += outcome.hasWatchersSideWon;
        state.counters["minutes"] += outcome.seconds / 60.0;
        state.counters["kills"] += outcome.kills;
        benchmark::Counter& still = state.counters["longest still, s"];
        still = std::max<double>(still, outcome.longestStill);
    }
}

BENCHMARK_CAPTURE(BotMatches, , "Quarry", "DeathMatch")->Name("Long/Bots/DeathMatch")->Iterations(1);
BENCHMARK_CAPTURE(BotMatches, , "Quarry", "TeamDeathMatch")->Name("Long/Bots/TeamDeathMatch")->Iterations(10);
BENCHMARK_CAPTURE(BotMatches, , "Quarry", "CaptureTheFlag")->Name("Long/Bots/CaptureTheFlag")->Iterations(2);
BENCHMARK_CAPTURE(BotMatches, , "Icefield", "Supremacy")->Name("Long/Bots/Supremacy")->Iterations(2);

}  // namespace
