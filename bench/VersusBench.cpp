/*
 * Plays whole matches with a scripted player and gathers their outcomes as benchmark counters.
 * Benchmarks are registered at start-up by level, mode and difficulty; running one makes ten plans
 * that differ in their seed and hands them to PlayInOwnProcesses along with PlayDuel and TellDuel.
 * PlayDuel sets up a match, waits until it is in progress, lets the script play and calls Watch
 * after each second, which keeps the PlayedDuel up to date. The counters are sums over the
 * matches, except for the shortest one.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "bench/OneCore.h"
#include "bench/OwnProcesses.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/GameControllerSupremacy.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/scripted/MatchPlay.h"
#include "game/testing/Story.h"
#include "game/world/TestMap.h"

// Whole matches of the scripted player, with and against as many bots as a custom game comes with: who wins,
// by how much, and how often the player falls.

namespace {

/// The share of shots that hit.
constexpr float OrdinaryAim = 0.6f;

struct PlannedDuel {
    const char* level;
    GameType mode;
    AppSettings::Difficulty difficulty;
    int seed;
    bool isIdle = false;
    float aim = OrdinaryAim;

    /// Points decide where everybody fights alone, and a commander has the most by what he builds.
    Character Who() const {
        return isIdle                         ? Character::Idler
               : mode == GameType::DeathMatch ? Character::Shooter
                                              : Character::Commander;
    }
};

// Besides being the result, this is what Watch remembers between its calls: deaths, lastDead and
// the first times are compared with the new state before they change.
struct PlayedDuel {
    bool hasEnded = false, isWon = false;
    float minutes = 0;
    /// Of the player.
    int kills = 0, deaths = 0;
    /// Seconds from the start to the first wound or kill, and to the first death; 0 without any.
    float firstFight = 0, firstDeath = 0;
    /// Deaths right after coming back, and when the player last lay dead.
    int trapped = 0;
    // Game time in seconds at which Watch last found the player dead or without a character.
    float lastDead = 0;
    /// For so many seconds no rival was alive.
    int alone = 0;
    /// Of the sides, the player's first: their kills, and their points where those decide. Gates that are to
    /// be destroyed count in percent of their health.
    int killsOf[2]{}, pointsOf[2]{};
};

// To be called once per second of the match, since alone grows by at most one with each call.
// Kills, deaths and points are read afresh, while trapped, alone and the first times build on
// earlier calls.
void Watch(PlayedDuel& duel) {
    const GameControllerBase& hub = *GameControllerBase::instance;
    duel.hasEnded = AppSettings::instance->gameState == GameState::GameEnded;
    duel.isWon = duel.hasEnded && hub.LastGameWon;
    duel.minutes = hub.gameDuration / 60;
    const RoomPlayer& me = network->Room().Me();
    duel.kills = duel.killsOf[0] = PlayerKeys::Kills.Of(me).value_or(0);
    const int deaths = PlayerKeys::Deaths.Of(me).value_or(0);
    const Ref<ZelvorCharacter> character = ZelvorCharacter::Local();
    // Has to come before deaths and lastDead are renewed, as it needs their old values. If the
    // player was last seen dead at 100 s, a new death seen at 103 s counts, one seen at 106 s
    // doesn't. The first death never counts.
    duel.trapped += deaths > duel.deaths && duel.deaths > 0 && hub.gameDuration - duel.lastDead < 5;
    duel.deaths = deaths;
    duel.alone += !duel.hasEnded && std::ranges::none_of(FindAll<ZelvorCharacter>(), [&](const auto& one) {
        return !one->IsDead && one->teamId != GameControllerBase::MyTeam();
    });
    if (!character || character->IsDead)
        duel.lastDead = hub.gameDuration;
    // Zero stands for not yet, so later fights leave the time alone. Missing health counts as a
    // wound.
    if ((duel.kills > 0 || (character && character->HealthShare() < 1)) && duel.firstFight == 0)
        duel.firstFight = hub.gameDuration;
    if (duel.deaths > 0 && duel.firstDeath == 0)
        duel.firstDeath = hub.gameDuration;
    duel.killsOf[1] = 0;
    const int team = GameControllerBase::MyTeam();
    // The first place already holds the player's own kills; bots of the same team add to it, the
    // others to the second.
    for (const BotInfo::BotData& bot : GameControllerBase::GetAllBotsData())
        duel.killsOf[bot.team != team] += bot.kills;
    // For the rivals the best single bot counts, not the sum: scores of 300, 450 and 200 give 450.
    if (AppSettings::instance->gameType == GameType::DeathMatch) {
        duel.pointsOf[0] = int(GameControllerBase::TotalScoreOf(me));
        duel.pointsOf[1] = 0;
        for (const BotInfo::BotData& bot : GameControllerBase::GetAllBotsData())
            duel.pointsOf[1] = std::max(duel.pointsOf[1], bot.score);
    }
    if (const auto supremacy = MatchMode::Played<GameControllerSupremacy>())
        for (const int side : {0, 1})
            duel.pointsOf[side] = supremacy->ScoreOf(side == 0 ? team : 1 - team);
    if (AppSettings::instance->gameType == GameType::CaptureTheFlag)
        if (const Ref<GameControllerCTF> gates = FindFirst<GameControllerCTF>())
            for (const int side : {0, 1}) {
                // Team 0 has TeamABase. For a player of team 1 the sides swap, so side 0 reads
                // TeamBBase and side 1 TeamABase.
                const Ref<SceneObject> gate =
                    (side == 0) == (team == 0) ? gates->TeamABase : gates->TeamBBase;
                // Rounded up, so a gate with little health left doesn't look destroyed: a share of
                // 0.004 gives 1, not 0.
                duel.pointsOf[side] = int(std::ceil(100 * gate->Get<ZelvorActor>()->HealthShare()));
            }
}

// Plays one match to its end or for 20 minutes, whichever comes first; in the latter case hasEnded
// stays false. Throws if the match doesn't get under way.
PlayedDuel PlayDuel(const PlannedDuel& plan) {
    constexpr int LongestMatch = 20 * 60;
    const bool isMap = IsNamedByMapId(plan.level);
    Story story;
    // The lambda limits the life of the OneCore object to the adding of the player. Its return
    // type is spelled out, as it would otherwise return by value.
    Story::Player& player = [&]() -> Story::Player& {
        const OneCore only;
        return story.Add("Ann", Story::Gear::Mouse, isMap ? "MainMenu" : plan.level);
    }();
    story.peers.SetFrameRate(player.game, 30);
    player.game.Do([&] {
        *dice = Random(plan.seed);
        player.scripted->luck = Random(plan.seed);
        player.scripted->marksmanship = plan.aim;
        AppSettings& settings = *AppSettings::instance;
        settings.PrepareSoloMatch(plan.level);
        ChooseMode(plan.mode);
        settings.difficulty = plan.difficulty;
        if (!isMap)
            return;
        // Reached only with a level named by a map id: the story then opened in the main menu,
        // whereas any other level was its first scene.
        GoToWorld(BuiltLevel, plan.mode, plan.level);
        settings.fillPvPWithBots = true;
        network->Client().SetRoomProperties(RuleProperties());
    });
    const testing::AssertionResult hasBegun = player.Plays(
        "patience 60 \n until health > 0 \n wait 6 \n press Start \n until state is GameInProgress");
    if (!hasBegun)
        throw std::runtime_error(hasBegun.message());
    PlayedDuel duel;
    player.game.Do([&] { player.scripted->Perform(PlayMatch(*player.scripted, plan.Who())); });
    for (int second = 0; second < LongestMatch && !duel.hasEnded; ++second) {
        story.peers.Run(1);
        player.game.Do([&] { Watch(duel); });
    }
    // One more look takes in what still changes in the second after the end; alone no longer grows
    // by then.
    story.peers.Run(1);
    player.game.Do([&] { Watch(duel); });
    return duel;
}

void TellDuel(const PlannedDuel& plan, const PlayedDuel& duel) {
    std::printf(
        "%s, %s, %s, seed %d: %s after %.1f min, kills %d:%d, points %d:%d; player %d:%d, "
        "first fight after %.0f s, first death after %.0f s, %d deaths within 5 s of coming back, "
        "%d s without rivals\n",
        NameOf(plan.mode).data(), plan.level, NameOf(plan.difficulty).data(), plan.seed,
        !duel.hasEnded ? "not over"
        : duel.isWon   ? "won"
                       : "lost",
        duel.minutes, duel.killsOf[0], duel.killsOf[1], duel.pointsOf[0], duel.pointsOf[1], duel.kills,
        duel.deaths, duel.firstFight, duel.firstDeath, duel.trapped, duel.alone);
    std::fflush(stdout);
}

void Duels(benchmark::State& state, const PlannedDuel& like) {
    constexpr int Matches = 10;
    std::vector<PlannedDuel> plans(Matches, like);
    // Seeds 1 to 10 go to places 0 to 9, replacing the seed of the given plan.
    for (int seed = 1; seed <= Matches; ++seed)
        plans[seed - 1].seed = seed;
    for (auto _ : state)
        for (const PlayedDuel& duel :
             PlayInOwnProcesses<PlayedDuel, PlannedDuel>(plans, PlayDuel, TellDuel)) {
            // The sums below are to be divided by this for averages: 6 won in 10 matches is a
            // share of 0.6.
            state.counters["matches"] += 1;
            state.counters["won"] += duel.isWon;
            state.counters["own kills"] += duel.killsOf[0];
            state.counters["rivals' kills"] += duel.killsOf[1];
            state.counters["deaths"] += duel.deaths;
            state.counters["seconds without rivals"] += duel.alone;
            state.counters["minutes"] += duel.minutes;
            // Zero means that no match has been entered yet. Without that case the minimum would
            // stay at 0.
            benchmark::Counter& shortest = state.counters["shortest, min"];
            shortest = shortest > 0 ? std::min<double>(shortest, duel.minutes) : duel.minutes;
        }
}

/// An idle player shows what the bots do by themselves.
void Register(const char* level, GameType mode, bool isIdle = false) {
    using enum AppSettings::Difficulty;
    // The plan is captured by value, since the benchmark runs after this loop is over. It keeps
    // only a pointer to the level's name, which therefore has to be a literal or live as long. The
    // single iteration makes the counters cover one set of ten matches.
    for (const AppSettings::Difficulty difficulty : {Easy, Normal, Hard, Insane})
        benchmark::RegisterBenchmark((std::string(isIdle ? "Long/VersusIdle/" : "Long/Versus/") + level +
                                      "/" + std::string(NameOf(mode)) + "/" + std::string(NameOf(difficulty)))
                                         .c_str(),
                                     [plan = PlannedDuel{level, mode, difficulty, 0, isIdle}](
                                         benchmark::State& state) { Duels(state, plan); })
            ->Iterations(1)
            ->Unit(benchmark::kSecond);
}

// Initialized before main runs, so the benchmarks are there when the library looks for them. Each
// call of Register adds four, one per difficulty.
const bool areDuelsRegistered = [] {
    using enum GameType;
    for (const char* level : {"Quarry", "Icefield"})
        for (const GameType mode : {DeathMatch, TeamDeathMatch, CaptureTheFlag, Supremacy})
            Register(level, mode);
    for (const char* level : {"Quarry", "Icefield", "7c0e4d52-0000-4000-8000-000000000001"})
        Register(level, GameType::CaptureTheFlag, true);
    // Those among the players' maps that come with the game.
    Register("7c0e4d52-0000-4000-8000-000000000001", CaptureTheFlag);
    Register("7c0e4d52-0000-4000-8000-000000000002", Supremacy);
    Register("7c0e4d52-0000-4000-8000-000000000003", DeathMatch);
    return true;
}();

}  // namespace
