#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "bench/OneCore.h"
#include "bench/OwnProcesses.h"
#include "bench/PlayedMatch.h"
#include "engine/content/Content.h"
#include "game/editor/NewMap.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/waves/CustomWaves.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/world/TestMap.h"
#include "game/world/map/MapFolder.h"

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
/// In the place of a level: what players begin with in the editor.
constexpr const char* NewLand = "New map";
/// What a commander gets for one that is won.
constexpr int ExperienceOfAWin = 2900;

bool IsMission(const std::string& level) {
    return std::ranges::count(missions, level) > 0;
}

/// That of a player who has won all before. The maps of the galaxy open after the first planet.
int ExperienceBefore(const std::string& level) {
    constexpr int BeforeMaps = 4;
    return ExperienceOfAWin *
           (IsMission(level) ? int(std::ranges::find(missions, level) - std::begin(missions)) : BeforeMaps);
}

/// Those of the galaxy.
std::vector<std::string> Maps() {
    std::vector<std::string> ids;
    for (const auto& folder : std::filesystem::directory_iterator(CONTENT_FOLDER "/maps"))
        if (const std::string id = folder.path().filename(); id.starts_with("GAL"))
            ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

struct PlannedMatch {
    std::string level;
    AppSettings::Difficulty difficulty;
    Character character;
    int seed = 1;
    float aim = UsualAim;
    /// Seconds in which it only looks.
    float hesitation = 0;
    /// A friend of the same character joins before the match begins.
    bool isWithFriend = false;
    /// The template of a player's own waves, which are played there.
    std::string waves;
};

Story::Player& Add(Story& story, const PlannedMatch& plan, const std::string& name, int seed,
                   const std::string& scene) {
    const OneCore only;
    Story::Player& player = story.Add(name, Story::Gear::Mouse, scene);
    story.peers.SetFrameRate(player.game, 30);
    player.game.Do([&] {
        *dice = Random(seed);
        player.scripted->luck = Random(seed);
        player.scripted->marksmanship = plan.aim;
        AppSettings::instance->totalExpPoints = ExperienceBefore(plan.level);
    });
    return player;
}

Story::Player& AddOnMap(Story& story, const PlannedMatch& plan) {
    Story::Player& player = Add(story, plan, "Ann", plan.seed, "MainMenu");
    Need(player.Plays("until master"));
    player.game.Do([&] {
        GoToWorld("WorldBuilder", ValueOf<GameType>(ReadMap(plan.level).mainGameMode), plan.level, plan.seed);
        network->Client().SetRoomProperties({RoomKeys::Difficulty.Is(plan.difficulty)});
        AppSettings::instance->difficulty = plan.difficulty;
    });
    Need(player.Plays("patience 60 \n until scene is WorldBuilder"));
    return player;
}

WaveManagerConfig ReadTemplate(const std::string& name) {
    const TextAsset file{"waves/template-" + name + ".json"};
    return WaveManagerConfig::LoadFromJSON(Game::Current()->content.ReadText(file)).value();
}

/// On a map as the editor makes it.
Story::Player& AddOnNewMap(Story& story, PlannedMatch plan) {
    Story::Player& player = Add(story, plan, "Ann", plan.seed, "MainMenu");
    Need(player.Plays("until master"));
    player.game.Do([&] {
        MapRecords::World map = NewMap(GameType::Defense, "Valley", "Desert");
        map.stages.front().Waves = ReadTemplate(plan.waves);
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        GoToWorld("WorldBuilder", GameType::Defense, map.UID, plan.seed);
    });
    Need(player.Plays("patience 60 \n until scene is WorldBuilder"));
    return player;
}

Story::Player& AddAlone(Story& story, const PlannedMatch& plan) {
    if (plan.level == NewLand)
        return AddOnNewMap(story, plan);
    if (!IsMission(plan.level))
        return AddOnMap(story, plan);
    Story::Player& player = Add(story, plan, "Ann", plan.seed, plan.level);
    player.game.Do([&] {
        AppSettings::instance->PrepareSoloMatch(plan.level);
        AppSettings::instance->difficulty = plan.difficulty;
        if (!plan.waves.empty())
            WriteCustomWaves(plan.level, ReadTemplate(plan.waves));
    });
    return player;
}

Routine PlayWhenItBegins(ScriptedPlayer& player, Character character) {
    co_await Until(GameControllerBase::IsRunning);
    co_await PlayMatch(player, character);
}

/// The host. The friend stands beside it, and needs no more orders.
Story::Player& AddPair(Story& story, const PlannedMatch& plan) {
    Story::Player& host = Add(story, plan, "Ann", plan.seed, "MainMenu");
    Need(host.Plays("until scene is MainMenu \n wait 2"));
    host.game.Do([&] {
        AppSettings::instance->defaultDifficulty = plan.difficulty;
        MultiplayerMenu::instance->SelectLevel(plan.level);
        MultiplayerMenu::instance->StartSinglePlayerGame(plan.difficulty, true);
    });
    const std::string arrival = "until scene is " + plan.level + " \n until health > 0";
    Need(host.Plays("patience 60 \n" + arrival));
    Story::Player& guest = Add(story, plan, "Ben", plan.seed + 100, "MainMenu");
    Need(guest.Plays("patience 60 \n press \"Join a game\" \n press Ann \n" + arrival));
    guest.game.Do([&] { guest.scripted->Perform(PlayWhenItBegins(*guest.scripted, plan.character)); });
    return host;
}

PlayedMatch PlayThrough(const PlannedMatch& plan) {
    Story story;
    story.desert = "Desert";
    Story::Player& player = plan.isWithFriend ? AddPair(story, plan) : AddAlone(story, plan);
    Need(player.Plays(
        "until health > 0 \n wait 5 \n patience 60 \n press Start \n until state is GameInProgress"));
    story.peers.Run(plan.hesitation);
    return PlayedMatch::Of(story, player, plan.character);
}

std::string Column(const PlannedMatch& plan) {
    return std::string(NameOf(plan.character)) + (plan.isWithFriend ? " with a friend" : "") +
           (plan.aim == PerfectAim ? ", perfect aim" : "") + (plan.hesitation > 0 ? ", late" : "");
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

/// Two commanders in one room.
void Pairs(benchmark::State& state, const std::string& level, AppSettings::Difficulty difficulty) {
    std::vector<PlannedMatch> plans;
    for (int seed = 1; seed <= state.range(0); ++seed)
        plans.push_back({level, difficulty, Commander, seed, UsualAim, 0, true});
    for (auto _ : state)
        Count(state, plans);
}

/// The waves that players begin with when they write their own.
void Templates(benchmark::State& state, const std::string& level, const std::string& waves) {
    const AppSettings::Difficulty difficulty = level == NewLand ? Normal : Custom;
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

const bool areTemplatesRegistered = [] {
    for (const std::string level : {NewLand, "Desert"})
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
    std::vector<std::string> levels = Maps();
    levels.insert(levels.begin(), std::begin(missions), std::end(missions));
    for (const std::string& level : levels)
        for (const AppSettings::Difficulty difficulty : {Easy, Normal, Hard, Insane}) {
            const auto add = [&](const std::string& table, const auto& measure) {
                const std::string name =
                    "Long/" + table + "/" + level + "/" + std::string(NameOf(difficulty));
                const auto row = [=](benchmark::State& state) { measure(state, level, difficulty); };
                benchmark::RegisterBenchmark(name.c_str(), row)
                    ->ArgName("seeds")
                    ->Arg(2)
                    ->Iterations(1)
                    ->Unit(benchmark::kSecond);
            };
            add("Balance", Balance);
            if (IsMission(level))
                add("Pairs", Pairs);
        }
    return true;
}();

}  // namespace
