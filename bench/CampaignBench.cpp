/*
 * Plays through the campaign's missions in order and reports how many tries they take. A Campaign
 * starts a story with one player; for each mission it enters the scene, plays matches until one is
 * won or the tries run out, and leaves in a way that the next entry can go on from. That hand-over
 * is the scene itself: either the player is still in the finished level, where the next one is a
 * button away, or back in the main menu. The rows differ in difficulty, in seed and in whether
 * winnings are spent.
 */
#include <benchmark/benchmark.h>

#include <cstdio>

#include "bench/OneCore.h"
#include "bench/PlayedMatch.h"
#include "engine/objects/Find.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/menu/loadout/Loadout.h"
#include "game/menu/progression/ResearchTree.h"

// The campaign from an empty data folder to its end, by one scripted commander, who goes from mission to
// mission as a person would: by "Next level", or through the hangar, where it spends what it has won.

namespace {

using Mission = AppSettings::LevelsData;

/// The share of shots that hit.
constexpr float Aim = 0.6f;

/// A person would stop there; this one goes on, to see the rest.
constexpr int MostTries = 4;

// Returns copies in the order of the settings, so the list stays as it is while playing changes
// the settings.
std::vector<Mission> Missions() {
    std::vector<Mission> missions;
    for (const Mission& level : AppSettings::instance->levels)
        if (level.campaignLevel)
            missions.push_back(level);
    return missions;
}

class Campaign {
public:
    // Begin already uses story while the members are being initialised, so story has to stay
    // declared before player.
    Campaign(AppSettings::Difficulty difficulty, bool spends, int seed)
        : spends(spends), player(Begin(story)) {
        story.peers.SetFrameRate(player.game, 30);
        player.game.Do([&] {
            *dice = Random(seed);
            // The game's dice and the player's own luck both start from the seed, so that neither
            // brings in chance from elsewhere.
            player.scripted->luck = Random(seed);
            player.scripted->marksmanship = Aim;
            AppSettings::instance->defaultDifficulty = difficulty;
        });
        Need(player.Plays("wait 2 \n patience 60"));
    }

    void Play(benchmark::State& state) {
        const std::vector<Mission> missions = player.Ask(Missions);
        for (const Mission& mission : missions) {
            Enter(mission);
            const int tries = Win(mission);
            state.counters["tries"] += tries;
            // A single try can only be a win, since a loss leads on to the fourth. A mission won
            // at the third try adds 3 to "tries" and nothing here.
            state.counters["won at first"] += tries == 1;
        }
    }

private:
    // The OneCore lives until Add has returned, so it covers the start of the player's game and
    // not the play after it.
    static Story::Player& Begin(Story& story) {
        const OneCore only;
        story.desert = "Desert";
        return story.Add("Ann");
    }

    bool IsIn(const std::string& scene) {
        return player.Ask([&] { return Game::Current()->scenes.Active().Name() == scene; });
    }

    void Enter(const Mission& mission) {
        // Outside of the menu the player is still in the level just won, at the end of which Leave
        // has left it.
        if (!IsIn("MainMenu"))
            return Need(player.Plays("press \"Next level\" \n until scene is " + mission.sceneName));
        // Comes before the mission is chosen, so that what is bought already counts in it.
        if (spends)
            Spend();
        Need(player.Plays("press Places/Campaign \n wait 1 \n press Missions/" + mission.sceneName +
                          "\n press Right/Play \n until scene is " + mission.sceneName));
    }

    /// The number of tries.
    int Win(const Mission& mission) {
        // Has no condition of its own: it returns with a win or with the fourth try, whichever
        // comes first.
        for (int number = 1;; ++number) {
            // Each try loads the scene anew, so life and the start have to be awaited again.
            Need(player.Plays("until health > 0 \n wait 4 \n press Start \n until state is GameInProgress"));
            const PlayedMatch match = PlayedMatch::Of(story, player, Character::Commander, 40);
            std::printf("%s, try %d: %s\n", mission.sceneName.c_str(), number, match.Told().c_str());
            std::fflush(stdout);
            if (match.isWon || number == MostTries) {
                Leave(mission, match.isWon);
                return number;
            }
            // The same scene is loaded again, at the difficulty which that page offers.
            Need(player.Plays("press \"Play again\" \n press Difficulty/Play \n wait 1 \n until scene is " +
                              mission.sceneName));
        }
    }

    void Leave(const Mission& mission, bool hasWon) {
        player.game.Do([&] {
            const AppSettings& settings = *AppSettings::instance;
            std::printf("  %d minerals, %d research points, %d experience\n", settings.totalMinerals,
                        settings.totalResearchPoints, settings.totalExpPoints);
        });
        // Stays in the level, because Enter goes on by "Next level". After a loss, when spending,
        // or with no next level, the way leads through the hangar.
        if (hasWon && !spends && !mission.nextLevel.empty())
            return;
        Need(player.Plays("press \"Back to the hangar\" \n until scene is MainMenu \n wait 2"));
        // A win would have opened the next level. After four losses it is opened by hand, or else
        // the menu couldn't start it.
        if (!hasWon)
            player.game.Do([&] { AppSettings::instance->unlockedLevels.push_back(mission.nextLevel); });
    }

    /// On the best gun, and on all research that it can begin.
    void Spend() {
        // Goes through the guns from the first on. One that is too dear is passed over, but one
        // already owned ends the search, as those after it would be no gain: with AK6 owned and
        // AK4 too dear, nothing is bought, whatever KL228 costs.
        const std::string gun = player.Ask([] {
            for (const char* id : {"AK4", "AK6", "KL228"})
                if (const Loadout::Weapon& one = *AppSettings::instance->weaponConfig.FindById(id);
                    !Loadout::IsLocked(one))
                    break;
                else if (one.cost <= AppSettings::instance->totalMinerals)
                    return std::string(id);
            return std::string();
        });
        if (!gun.empty()) {
            std::printf("  buys %s\n", gun.c_str());
            Need(player.Plays("press Places/Weapons \n press \"Slots/Back slot\" \n press List/" + gun +
                              "\n press Weapon/Buy \n wait 1"));
        }
        // Tries each tech in the order of the list; Begin itself tells whether it could be
        // started.
        player.game.Do([] {
            for (const ResearchTree::Tech& tech : AppSettings::instance->techUpgradesConfig.techUpgrades)
                if (ResearchTree::Begin(tech))
                    std::printf("  researches %s\n", tech.name.c_str());
        });
    }

    const bool spends;
    Story story;
    Story::Player& player;
};

// Three difficulties, each with and without spending, make six rows, and two seeds make twelve
// campaigns.
const bool areRowsRegistered = [] {
    using enum AppSettings::Difficulty;
    for (const AppSettings::Difficulty difficulty : {Easy, Normal, Hard})
        for (const bool spends : {false, true}) {
            const std::string name = "Long/Campaign/" + std::string(NameOf(difficulty)) +
                                     (spends ? "/ThroughTheHangar" : "/StraightOn");
            // Copies difficulty and spends, because the row runs long after these loops have
            // ended. Each run builds its own Campaign and so starts from nothing.
            const auto row = [=](benchmark::State& state) {
                for (auto _ : state)
                    Campaign(difficulty, spends, static_cast<int>(state.range(0))).Play(state);
            };
            benchmark::RegisterBenchmark(name.c_str(), row)
                ->ArgName("seed")
                ->DenseRange(1, 2)
                ->Iterations(1)
                ->Unit(benchmark::kSecond);
        }
    return true;
}();

}  // namespace
