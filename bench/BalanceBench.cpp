#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>

#include "bench/OneCore.h"
#include "bench/OwnProcesses.h"
#include "bench/PlayedMatch.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"

// Whole matches on the real levels, played by the scripted player's characters: who wins, and how long it
// takes. Each match has a process of its own, and there are as many at a time as cores that it may use
// (`taskset`).

namespace {

using enum AppSettings::Difficulty;
using enum Character;

/// The share of shots that hit.
constexpr float UsualAim = 0.6f, PerfectAim = 1;

/// The levels that are played together, in the order of the campaign.
constexpr const char* missions[] = {
    "DesertIntro",  "DesertProtect", "Desert",     "DesertProtectVuxo", "SnowCaves",
    "SnowHill",     "SnowProtect",   "SnowRescue", "ZephyrShield",      "PerovskiteMountains",
    "ZephyrTemple", "ZephyrCore",    "Frontier",   "Derelict",
};
/// What a commander gets for one that is won.
constexpr int ExperienceOfAWin = 2900;

/// That of a player who has won all before.
int ExperienceBefore(const std::string& level) {
    return ExperienceOfAWin * int(std::ranges::find(missions, level) - std::begin(missions));
}

struct PlannedMatch {
    std::string level;
    AppSettings::Difficulty difficulty;
    Character character;
    int seed = 1;
    float aim = UsualAim;
    /// Seconds in which it only looks.
    float hesitation = 0;
};

Story::Player& Begin(Story& story, const std::string& level) {
    const OneCore only;
    return story.Add("Ann", Story::Gear::Mouse, level);
}

PlayedMatch PlayThrough(const PlannedMatch& plan) {
    Story story;
    story.desert = "Desert";
    Story::Player& player = Begin(story, plan.level);
    story.peers.SetFrameRate(player.game, 30);
    player.game.Do([&] {
        *dice = Random(plan.seed);
        player.scripted->luck = Random(plan.seed);
        player.scripted->marksmanship = plan.aim;
        AppSettings& settings = *AppSettings::instance;
        settings.PrepareSoloMatch(plan.level);
        settings.difficulty = plan.difficulty;
        settings.totalExpPoints = ExperienceBefore(plan.level);
    });
    const testing::AssertionResult hasBegun = player.Plays(
        "until health > 0 \n wait 5 \n patience 60 \n press Start \n until state is GameInProgress");
    if (!hasBegun)
        throw std::runtime_error(hasBegun.message());
    story.peers.Run(plan.hesitation);
    return PlayedMatch::Of(story, player, plan.character);
}

std::string Column(const PlannedMatch& plan) {
    return std::string(NameOf(plan.character)) + (plan.aim == PerfectAim ? ", perfect aim" : "") +
           (plan.hesitation > 0 ? ", late" : "");
}

void Tell(const PlannedMatch& plan, const PlayedMatch& match) {
    std::printf("%s, %s, %s, seed %d: %s\n", plan.level.c_str(), NameOf(plan.difficulty).data(),
                Column(plan).c_str(), plan.seed, match.Told().c_str());
    std::fflush(stdout);
}

/// Wins by character, and the minutes of matches that were won, or that the idler has lasted.
void Count(benchmark::State& state, const std::vector<PlannedMatch>& plans) {
    const auto matches = PlayInOwnProcesses<PlayedMatch, PlannedMatch>(plans, PlayThrough, Tell);
    const auto keepLeast = [&](const char* name, float value) {
        const auto [counter, isNew] = state.counters.try_emplace(name, value);
        counter->second.value = std::min<double>(counter->second.value, value);
    };
    for (std::size_t index = 0; index < plans.size(); ++index) {
        const PlayedMatch& match = matches[index];
        state.counters[Column(plans[index])] += match.isWon;
        if (plans[index].character == Idler)
            keepLeast("idler lasts, min", match.minutes);
        if (!match.isWon)
            continue;
        keepLeast("shortest win, min", match.minutes);
        benchmark::Counter& longest = state.counters["longest win, min"];
        longest.value = std::max<double>(longest.value, match.minutes);
    }
}

/// A row of the table: some seeds for each character, and for a commander who first looks on for a minute.
void Balance(benchmark::State& state, const std::string& level, AppSettings::Difficulty difficulty) {
    const int seeds = static_cast<int>(state.range(0));
    std::vector<PlannedMatch> plans;
    for (int seed = 1; seed <= seeds; ++seed) {
        for (const Character character : {Commander, Shooter, Idler})
            plans.push_back({level, difficulty, character, seed});
        plans.push_back({level, difficulty, Commander, seed, UsualAim, 60});
        if (difficulty == Insane)
            plans.push_back({level, difficulty, Commander, seed, PerfectAim});
    }
    for (auto _ : state)
        Count(state, plans);
}

const bool areRowsRegistered = [] {
    for (const std::string level : missions)
        for (const AppSettings::Difficulty difficulty : {Easy, Normal, Hard, Insane}) {
            const std::string name = "Long/Balance/" + level + "/" + std::string(NameOf(difficulty));
            const auto row = [=](benchmark::State& state) { Balance(state, level, difficulty); };
            benchmark::RegisterBenchmark(name.c_str(), row)
                ->ArgName("seeds")
                ->Arg(2)
                ->Iterations(1)
                ->Unit(benchmark::kSecond);
        }
    return true;
}();

}  // namespace
