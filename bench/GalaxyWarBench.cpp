#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <mutex>
#include <queue>
#include <random>
#include <stdexcept>
#include <thread>
#include <vector>

#include "engine/data/TemporaryFolder.h"
#include "server/web/TestServer.h"
#include "server/web/galaxy/TestFighters.h"

// A whole campaign against the real `./serve`, with short days. Each player has an address, looks at the
// galaxy twice a day at any hour, and reports a win some minutes later. Tells on which day the war was won, 0
// standing for a defeat, and how long the service took for an answer.

namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

class Campaigners {
public:
    Campaigners(int port, int count, Seconds day) : fighters(port), day(day) {
        std::uniform_real_distribution<double> hour(0, 0.5);
        for (int player = 0; player < count; ++player)
            visits.push({After(hour(random)), player});
    }

    /// Until the war is over.
    nlohmann::json Fight() {
        nlohmann::json galaxy;
        {
            std::vector<std::jthread> hands;
            for (std::size_t hand = std::min<std::size_t>(32, visits.size()); hand > 0; --hand)
                hands.emplace_back([this](const std::stop_token& stop) {
                    while (!stop.stop_requested())
                        Play(TakeVisit());
                });
            do {
                std::this_thread::sleep_for(day / 20);
                galaxy = fighters.Galaxy(0);
            } while (galaxy["winner"] == "");
        }
        return galaxy;
    }

    /// Of all answers, the slowest last.
    std::vector<double> milliseconds;
    int wins = 0;

private:
    /// To look at the galaxy or, with a `win`, to report that.
    struct Visit {
        Clock::time_point due;
        int player;
        /// How many there were before.
        int number = player;
        std::string win = "";
        bool operator<(const Visit& other) const { return due > other.due; }
    };

    Clock::time_point After(double days) const {
        return Clock::now() + std::chrono::duration_cast<Clock::duration>(day * days);
    }

    Visit TakeVisit() {
        const std::lock_guard lock(turn);
        Visit visit = visits.top();
        visits.pop();
        return visit;
    }

    void Play(Visit visit) {
        constexpr std::array difficulties{"Easy", "Normal", "Normal", "Normal", "Hard"};
        constexpr double Match = 1.0 / 120;
        std::this_thread::sleep_until(visit.due);
        const Clock::time_point start = Clock::now();
        const bool isWon = !visit.win.empty();
        if (isWon && fighters.Ask(visit.player, visit.win) != "OK")
            throw std::runtime_error("A win was refused");
        if (isWon)
            visit.win.clear();
        else
            visit.win = fighters.NextWin(visit.player, difficulties[std::size_t(visit.number++) % 5]);
        const double time = Seconds(Clock::now() - start).count() * 1000;

        const std::lock_guard lock(turn);
        wins += isWon;
        milliseconds.push_back(isWon ? time : time / 2);
        visit.due += std::chrono::duration_cast<Clock::duration>(day * (isWon ? 0.5 - Match : Match));
        visits.push(std::move(visit));
    }

    const TestFighters fighters;
    const Seconds day;
    std::mutex turn;
    std::priority_queue<Visit> visits;
    std::mt19937 random;
};

void WholeWar(benchmark::State& state) {
    const int players = static_cast<int>(state.range(0)), day = static_cast<int>(state.range(1));
    for (auto _ : state) {
        const TemporaryFolder folder;
        const TestServer server(folder.Path() + "/web.sqlite",
                                "--published '" CONTENT_FOLDER "' --galaxy-day " + std::to_string(day));
        Campaigners campaigners(server.port, players, Seconds(day));
        const nlohmann::json end = campaigners.Fight();
        std::vector<double>& times = campaigners.milliseconds;
        std::ranges::sort(times);
        state.counters["day_of_victory"] = end["winner"] == "Keltars" ? end["day"].get<int>() : 0;
        state.counters["wins"] = campaigners.wins;
        state.counters["p50_ms"] = times[times.size() / 2];
        state.counters["p99_ms"] = times[times.size() * 99 / 100];
    }
}

}  // namespace

BENCHMARK(WholeWar)
    ->Name("Long/GalaxyWar")
    ->ArgNames({"players", "seconds_of_day"})
    ->Args({1, 5})
    ->Args({3000, 30})
    ->Iterations(1)
    ->Unit(benchmark::kSecond)
    ->UseRealTime();
