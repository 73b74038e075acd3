#include <benchmark/benchmark.h>
#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <map>

#include "engine/network/Network.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/scripted/MatchPlay.h"
#include "game/testing/Story.h"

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
};

struct PlayedMatch {
    bool hasEnded = false, isWon = false;
    float minutes = 0;
    /// The least share of its health that what the waves go for has had.
    float leastHealth = 1;
    int wave = 0, kills = 0, deaths = 0, experience = 0;
};

void Watch(PlayedMatch& match) {
    const GameControllerBase& hub = *GameControllerBase::instance;
    const AppSettings& settings = *AppSettings::instance;
    match.hasEnded = settings.gameState == GameState::GameEnded;
    match.isWon = match.hasEnded && hub.LastGameWon;
    match.minutes = hub.gameDuration / 60;
    match.wave = std::max(match.wave, hub.waveManager->currentWaveIndex + 1);
    if (const Ref<ZelvorActor> target = ZelvorActor::Of(hub.waveManager->target); target && !match.hasEnded)
        match.leastHealth = std::min(match.leastHealth, target->HealthShare());
    const RoomPlayer& me = network->Room().Me();
    match.kills = PlayerKeys::Kills.Of(me).value_or(0);
    match.deaths = PlayerKeys::Deaths.Of(me).value_or(0);
    match.experience = settings.totalExpPoints;
}

/// While it lives, whoever would begin threads finds one core only: a match fills its own, and its helpers
/// would wait for those of the others.
class OneCore {
public:
    OneCore() {
        sched_getaffinity(0, sizeof all, &all);
        cpu_set_t one;
        CPU_ZERO(&one);
        CPU_SET(sched_getcpu(), &one);
        sched_setaffinity(0, sizeof one, &one);
    }
    ~OneCore() { sched_setaffinity(0, sizeof all, &all); }
    OneCore(const OneCore&) = delete;

private:
    cpu_set_t all;
};

Story::Player& Begin(Story& story, const std::string& level) {
    const OneCore only;
    return story.Add("Ann", Story::Gear::Mouse, level);
}

PlayedMatch PlayThrough(const PlannedMatch& plan) {
    constexpr int LongestMatch = 20 * 60;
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
    PlayedMatch match;
    player.game.Do([&] { player.scripted->Perform(PlayMatch(*player.scripted, plan.character)); });
    for (int second = 0; second < LongestMatch && !match.hasEnded; ++second) {
        story.peers.Run(1);
        player.game.Do([&] { Watch(match); });
    }
    story.peers.Run(1);
    player.game.Do([&] { Watch(match); });
    match.experience -= ExperienceBefore(plan.level);
    return match;
}

void Tell(const PlannedMatch& plan, const PlayedMatch& match) {
    std::printf(
        "%s, %s, %s%s, seed %d: %s after %.1f min, in wave %d, with %d kills and %d deaths; "
        "the target was down to %.0f %%; %d experience\n",
        plan.level.c_str(), NameOf(plan.difficulty).data(), NameOf(plan.character).data(),
        plan.aim == PerfectAim ? " with perfect aim" : "", plan.seed,
        !match.hasEnded ? "not over"
        : match.isWon   ? "won"
                        : "lost",
        match.minutes, match.wave, match.kills, match.deaths, 100 * match.leastHealth, match.experience);
    std::fflush(stdout);
}

/// Returns the end from which the result can be read when the process has ended.
int BeginMatch(const PlannedMatch& plan, pid_t& process) {
    int pipeEnds[2];
    if (pipe(pipeEnds) != 0)
        throw std::runtime_error("There is no pipe left for a match.");
    process = fork();
    if (process == 0) {
        const PlayedMatch match = PlayThrough(plan);
        const bool isTold = write(pipeEnds[1], &match, sizeof match) == sizeof match;
        _exit(isTold ? 0 : 1);
    }
    close(pipeEnds[1]);
    return pipeEnds[0];
}

std::vector<PlayedMatch> PlayAll(const std::vector<PlannedMatch>& plans) {
    cpu_set_t cores;
    sched_getaffinity(0, sizeof cores, &cores);
    struct Running {
        std::size_t index;
        int result;
    };
    std::map<pid_t, Running> running;
    std::vector<PlayedMatch> matches(plans.size());
    for (std::size_t next = 0; next < plans.size() || !running.empty();) {
        if (next < plans.size() && int(running.size()) < CPU_COUNT(&cores)) {
            pid_t process = 0;
            const int result = BeginMatch(plans[next], process);
            running[process] = {next++, result};
            continue;
        }
        const auto ended = running.find(wait(nullptr));
        if (ended == running.end())
            continue;
        const auto [index, result] = ended->second;
        if (read(result, &matches[index], sizeof(PlayedMatch)) != sizeof(PlayedMatch))
            throw std::runtime_error("A match in " + plans[index].level + " has crashed.");
        close(result);
        running.erase(ended);
        Tell(plans[index], matches[index]);
    }
    return matches;
}

std::string Column(const PlannedMatch& plan) {
    return std::string(NameOf(plan.character)) + (plan.aim == PerfectAim ? ", perfect aim" : "");
}

/// Wins by character, and the minutes of matches that were won, or that the idler has lasted.
void Count(benchmark::State& state, const std::vector<PlannedMatch>& plans) {
    const std::vector<PlayedMatch> matches = PlayAll(plans);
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

/// A row of the table: five seeds for each character.
void BalanceOfDifficulty(benchmark::State& state, const std::string& level,
                         AppSettings::Difficulty difficulty) {
    constexpr int Seeds = 5;
    std::vector<PlannedMatch> plans;
    for (int seed = 1; seed <= Seeds; ++seed) {
        for (const Character character : {Commander, Shooter, Idler})
            plans.push_back({level, difficulty, character, seed});
        if (difficulty == Insane)
            plans.push_back({level, difficulty, Commander, seed, PerfectAim});
    }
    for (auto _ : state)
        Count(state, plans);
}

void BalanceOfLevel(benchmark::State& state, const std::string& level) {
    for (auto _ : state)
        Count(state, {{level, Normal, Commander}, {level, Normal, Idler}});
}

const bool areRowsRegistered = [] {
    const auto add = [](const std::string& name, const auto& row) {
        benchmark::RegisterBenchmark(("Long/Balance/" + name).c_str(), row)
            ->Iterations(1)
            ->Unit(benchmark::kSecond);
    };
    for (const std::string level : missions)
        if (level != "Desert")
            add(level, [=](benchmark::State& state) { BalanceOfLevel(state, level); });
    for (const AppSettings::Difficulty difficulty : {Easy, Normal, Hard, Insane})
        add("Desert/" + std::string(NameOf(difficulty)),
            [=](benchmark::State& state) { BalanceOfDifficulty(state, "Desert", difficulty); });
    return true;
}();

}  // namespace
