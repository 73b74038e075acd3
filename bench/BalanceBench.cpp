/*
 * Plays batches of planned matches and turns their results into counters: wins for each kind of
 * player, the shortest and longest win, and how long an idler holds out. Each row builds a list of
 * `PlannedMatch` from its level, difficulty and number of seeds, and `Count` plays the list and
 * adds it up. The rows depend on the map folders and on lists of names, so two constants register
 * them while they are initialised, before the benchmarks start.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>

#include "bench/PlannedMatch.h"

// Whole matches on the real levels, played by the scripted player's characters: who wins, and how long it
// takes.

namespace {

using enum AppSettings::Difficulty;
using enum Character;

/// Those of the galaxy.
std::vector<std::string> Maps() {
    std::vector<std::string> ids;
    for (const auto& folder : std::filesystem::directory_iterator(CONTENT_FOLDER "/maps"))
        if (const std::string id = folder.path().filename(); id.starts_with("GAL"))
            ids.push_back(id);
    // A directory is listed in no particular order; sorting keeps the rows in the same order on
    // every machine.
    std::ranges::sort(ids);
    return ids;
}

/// Wins by character, and the minutes of matches that were won, or that the idler has lasted.
void Count(benchmark::State& state, const std::vector<PlannedMatch>& plans) {
    const auto matches = PlannedMatch::PlayAll(plans);
    const auto keepLeast = [&](const char* name, float value) {
        // A new counter has to start from the first value: one made by `[]` would start at 0, and
        // no match could be shorter. With 12 and then 9 minutes it is created as 12 and falls to
        // 9.
        const auto [counter, isNew] = state.counters.try_emplace(name, value);
        counter->second.value = std::min<double>(counter->second.value, value);
    };
    for (std::size_t index = 0; index < plans.size(); ++index) {
        // Relies on `PlayAll` giving its results in the order of the plans.
        const PlayedMatch& match = matches[index];
        // Added for lost matches too, as 0, so that a player without a single win still gets a
        // counter.
        state.counters[plans[index].Player()] += match.isWon;
        if (plans[index].character == Idler)
            keepLeast("idler lasts, min", match.minutes);
        if (!match.isWon)
            continue;
        keepLeast("shortest win, min", match.minutes);
        // Here starting from 0 does no harm, since the larger value is kept.
        benchmark::Counter& longest = state.counters["longest win, min"];
        longest.value = std::max<double>(longest.value, match.minutes);
    }
}

/// A row of the table: some seeds for each character, and for a commander who first looks on for a minute.
void Balance(benchmark::State& state, const std::string& level, AppSettings::Difficulty difficulty) {
    const int seeds = static_cast<int>(state.range(0));
    std::vector<PlannedMatch> plans;
    // Four matches for each seed, five on Insane. Two seeds therefore make 8 plans, or 10 on
    // Insane, and they are all handed over as one batch.
    for (int seed = 1; seed <= seeds; ++seed) {
        for (const Character character : {Commander, Shooter, Idler})
            plans.push_back({level, difficulty, character, seed});
        // The same commander and seed as above, so the two differ only in the 60 seconds of
        // waiting.
        plans.push_back({level, difficulty, Commander, seed, PlannedMatch::UsualAim, 60});
        if (difficulty == Insane)
            plans.push_back({level, difficulty, Commander, seed, PlannedMatch::PerfectAim});
    }
    for (auto _ : state)
        Count(state, plans);
}

/// Two commanders in one room.
void Pairs(benchmark::State& state, const std::string& level, AppSettings::Difficulty difficulty) {
    std::vector<PlannedMatch> plans;
    for (int seed = 1; seed <= state.range(0); ++seed)
        plans.push_back({level, difficulty, Commander, seed, PlannedMatch::UsualAim, 0, true});
    for (auto _ : state)
        Count(state, plans);
}

/// The waves that players begin with when they write their own.
void Templates(benchmark::State& state, const std::string& level, const std::string& waves) {
    // The new land is played at Normal, any other level at Custom, while the waves come from the
    // template in both cases.
    const AppSettings::Difficulty difficulty = level == PlannedMatch::NewLand ? Normal : Custom;
    std::vector<PlannedMatch> plans;
    for (int seed = 1; seed <= state.range(0); ++seed)
        for (const Character character : {Commander, Idler})
            plans.push_back({.level = level,
                             .difficulty = difficulty,
                             .character = character,
                             .seed = seed,
                             .waves = waves});
    for (auto _ : state)
        Count(state, plans);
}

// Two levels with five sets of waves make ten rows. The lambda captures by value, because it runs
// long after the loops have ended and their strings are gone.
const bool areTemplatesRegistered = [] {
    for (const std::string level : {PlannedMatch::NewLand, "Desert"})
        for (const std::string waves : {"easy", "normal", "hard", "insane", "endless"})
            benchmark::RegisterBenchmark(("Long/Balance/Templates/" + level + "/" + waves).c_str(),
                                         [=](benchmark::State& state) { Templates(state, level, waves); })
                ->ArgName("seeds")
                ->Arg(2)
                ->Iterations(1)
                ->Unit(benchmark::kSecond);
    return true;
}();

const bool areRowsRegistered = [] {
    const std::vector<std::string>& ours = PlannedMatch::Levels();
    std::vector<std::string> levels = Maps();
    // Our own levels go in front of the sorted maps, so their rows are registered first.
    levels.insert(levels.begin(), ours.begin(), ours.end());
    for (const std::string& level : levels)
        for (const AppSettings::Difficulty difficulty : {Easy, Normal, Hard, Insane}) {
            const auto add = [&](const std::string& table, const auto& measure) {
                const std::string name =
                    "Long/" + table + "/" + level + "/" + std::string(NameOf(difficulty));
                // Copies the level and the difficulty: `level` refers into a vector that is
                // destroyed when this initialiser returns.
                const auto row = [=](benchmark::State& state) { measure(state, level, difficulty); };
                benchmark::RegisterBenchmark(name.c_str(), row)
                    ->ArgName("seeds")
                    ->Arg(2)
                    ->Iterations(1)
                    ->Unit(benchmark::kSecond);
            };
            add("Balance", Balance);
            // Matches for two commanders are registered only for our own levels, not for those
            // found in the map folder.
            if (std::ranges::count(ours, level))
                add("Pairs", Pairs);
        }
    return true;
}();

}  // namespace
