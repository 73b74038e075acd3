/*
 * Runs the battle room for a given time and reports how late calls arrive, how much the last
 * player receives and how much processor time the service needs. Joining is left out by taking the
 * totals after `Gather` and subtracting them at the end.
 */
#include <benchmark/benchmark.h>

#include "bench/BattleRoom.h"

namespace {

/// Its arguments: each line's round trip in milliseconds, and the seconds of the battle.
void BattleRoomCalls(benchmark::State& state) {
    const double seconds = double(state.range(1));
    BattleRoom battle(int(state.range(0)), 0.05f);
    if (!battle.Gather())
        return state.SkipWithError("Not all players came into the room");
    const double secondsBefore = battle.serviceSeconds;
    const long bytesBefore = battle.guestBytes;
    for ([[maybe_unused]] auto round : state)
        battle.Fight(seconds);

    const std::vector<float> delays = battle.TakeDelays();
    state.counters["median_ms"] = delays.at(delays.size() / 2) * 1000;
    // `TakeDelays` returns them sorted, so a position is a percentile. `at` throws if no timed
    // call has arrived.
    state.counters["99_in_100_ms"] = delays.at(delays.size() * 99 / 100) * 1000;
    state.counters["guest_kB/s"] = double(battle.guestBytes - bytesBefore) / seconds / 1000;
    // Battle time over processor time: 20 seconds of battle that cost the service 4 seconds make 5
    // rooms a core.
    state.counters["rooms/core"] = seconds / (battle.serviceSeconds - secondsBefore);
    state.counters["players_lost"] = BattleRoom::Players - battle.Present();
}
BENCHMARK(BattleRoomCalls)
    ->Name("BattleRoom")
    ->Args({100, 20})
    ->Args({200, 20})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
// Runs only when it is named.
BENCHMARK(BattleRoomCalls)
    ->Name("Long/TenMinutesOfCalls")
    ->Args({200, 600})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
