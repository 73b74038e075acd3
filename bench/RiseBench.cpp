#include <benchmark/benchmark.h>

#include <cstdio>
#include <numeric>

#include "bench/PlannedMatch.h"

// The campaign as a table, one line a mission: what it pays a commander on Normal, beside the one before, and
// how near a newcomer comes to losing on Easy. On Hard and Insane a commander plays who aims well, and on
// Hard wins four of five. "Idle" is for Easy, where who does nothing should lose, and "Newcomer" for Normal,
// which a newcomer wins in two of five.
// `./play --bench Rise/Normal` plays all; `./play --bench Mission/Desert/Easy` only one.

namespace {

using enum AppSettings::Difficulty;

struct Row {
    std::string mission;
    std::vector<PlayedMatch> matches;

    float Mean(auto value) const {
        const auto add = [&](float sum, const PlayedMatch& match) { return sum + float(match.*value); };
        return std::accumulate(matches.begin(), matches.end(), 0.0f, add) / float(matches.size());
    }
    int Count(auto condition) const { return int(std::ranges::count_if(matches, condition)); }
};

void Print(const std::vector<Row>& rows) {
    constexpr float Half = 0.5f;
    std::printf("\n%-20s %5s %6s %6s %6s %6s %10s %8s %10s\n", "Mission", "won", "min", "deaths", "lost",
                "least", "below half", "pays", "of the last");
    float before = 0;
    for (const Row& row : rows) {
        const float pays = row.Mean(&PlayedMatch::experience);
        std::printf("%-20s %2d/%-2zu %6.1f %6.1f %6.1f %5.0f%% %10d %8.0f", row.mission.c_str(),
                    row.Count([](const PlayedMatch& match) { return match.isWon; }), row.matches.size(),
                    row.Mean(&PlayedMatch::minutes), row.Mean(&PlayedMatch::deaths),
                    row.Mean(&PlayedMatch::losses), 100 * row.Mean(&PlayedMatch::leastHealth),
                    row.Count([](const PlayedMatch& match) { return match.leastHealth < Half; }), pays);
        std::printf(before > 0 ? " %9.2f\n" : "\n", pays / before);
        before = pays;
    }
    std::fflush(stdout);
}

void Rise(benchmark::State& state, const std::vector<std::string>& missions,
          AppSettings::Difficulty difficulty, Character character, float aim) {
    const int seeds = int(state.range(0));
    std::vector<PlannedMatch> plans;
    for (const std::string& mission : missions)
        for (int seed = 1; seed <= seeds; ++seed)
            plans.push_back({mission, difficulty, character, seed, aim});
    for (auto _ : state) {
        const std::vector<PlayedMatch> matches = PlannedMatch::PlayAll(plans);
        std::vector<Row> rows;
        for (auto next = matches.begin(); next != matches.end(); next += seeds)
            rows.push_back({missions[rows.size()], {next, next + seeds}});
        Print(rows);
    }
}

const bool isTableRegistered = [] {
    const auto add = [](const std::string& name, const std::vector<std::string>& missions) {
        const auto row = [&](const char* table, auto difficulty, Character character, int seeds,
                             float aim = PlannedMatch::UsualAim) {
            benchmark::RegisterBenchmark(
                ("Long/" + name + "/" + table).c_str(),
                [=](benchmark::State& state) { Rise(state, missions, difficulty, character, aim); })
                ->ArgName("seeds")
                ->Arg(seeds)
                ->Iterations(1)
                ->Unit(benchmark::kSecond);
        };
        row("Normal", Normal, Character::Commander, 5);
        row("Easy", Easy, Character::Newcomer, 10);
        row("Idle", Easy, Character::Idler, 4);
        row("Newcomer", Normal, Character::Newcomer, 5);
        row("Hard", Hard, Character::Commander, 5, PlannedMatch::GoodAim);
        row("Insane", Insane, Character::Commander, 3, PlannedMatch::GoodAim);
    };
    const std::vector<std::string>& levels = PlannedMatch::Levels();
    add("Rise", {levels.begin(), levels.begin() + PlannedMatch::MissionsOfCampaign});
    for (int mission = 0; mission < PlannedMatch::MissionsOfCampaign; ++mission)
        add("Mission/" + levels[mission], {levels[mission]});
    return true;
}();

}  // namespace
