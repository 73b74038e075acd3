/*
 * Checks what a player earns, by looking both at the live settings and at the text that is saved
 * for them. Each test starts a game of its own through the Progress fixture, and game.With hands
 * the settings to a block that runs in it. A second game.Start() stands for a restart: what is
 * checked after it must have come through the preferences. Rewards, ranks, won levels,
 * achievements and planets each have their tests, with amounts that follow from the rules in
 * PlayerProgress and PlayerReward.
 */
#include <gmock/gmock.h>

#include <climits>

#include "engine/data/Preferences.h"
#include "engine/network/Network.h"
#include "game/foundation/settings/PlayerReward.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/testing/ManagedGame.h"
#include "game/tutorials/OnBoardingManager.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Difficulty = AppSettings::Difficulty;

class Progress : public testing::Test {
protected:
    void SetUp() override { game.Start(); }

    // Gives the raw text, in which a list has a comma after each entry, the last one included.
    static std::string SavedText(const std::string& key) { return Game::Current()->preferences.GetText(key); }
    // Sets the difficulty in the settings as well as passing its name. True means that the level
    // had already been won in a way that covers this win.
    static bool Win(const std::string& level, Difficulty difficulty) {
        AppSettings::instance->difficulty = difficulty;
        return AppSettings::instance->SetLevelCompleted(level, std::string(NameOf(difficulty)));
    }

    ManagedGame game;
};

// Changes each total and list, starts the game again and expects the same values.
TEST_F(Progress, IsThereAfterARestart) {
    game.With([](AppSettings& settings) {
        std::string heard;
        settings.OnMineralsUpdate.Listen([&] { heard += "minerals "; });
        settings.OnExpUpdate.Listen([&] { heard += "experience "; });
        settings.AddMinerals(100);
        settings.SetMinerals(-30);
        settings.SetExperience(38000);
        // 3990 / 10 = 399, which makes 38399: one short of the 38400 from which others may join.
        settings.AddExperiencePoints(3990, false);
        // Each event is heard once, because AddMinerals and AddExperiencePoints raise none.
        EXPECT_EQ(heard, "minerals experience ");
        // The listeners refer to `heard`, which ends with this block, so they must go before it
        // does.
        settings.OnMineralsUpdate.RemoveAll();
        settings.OnExpUpdate.RemoveAll();

        settings.AddResearchPoints(5);
        settings.AddInfluencePoints(INT_MAX);
        // One more than an int can hold; the total has to stay at INT_MAX.
        settings.AddInfluencePoints(1);
        // The second "a" takes the first one away again, which leaves b and c.
        for (const char* map : {"a", "b", "c", "a"})
            settings.SetFavourite(map);
        EXPECT_EQ(SavedText("FavouriteMaps"), "b,c,");
        settings.AddArtifact(2, "a");
        // Ignored, as map "a" has given its artefact, though of another type. The same type from
        // map "b" counts.
        settings.AddArtifact(3, "a");
        settings.AddArtifact(2, "b");
    });
    game.Start();
    game.With([](AppSettings& settings) {
        EXPECT_THAT((std::vector{settings.totalMinerals, settings.totalExpPoints,
                                 settings.totalResearchPoints, settings.totalInfluencePoints}),
                    ElementsAre(70, 38399, 5, INT_MAX));
        EXPECT_THAT(settings.favouriteMaps, ElementsAre("b", "c"));
        EXPECT_THAT(settings.recoveredArtifacts, ElementsAre("2", "2"));
        EXPECT_THAT(settings.recoveredArtifactsMaps, ElementsAre("a", "b"));
        EXPECT_FALSE(Saved::Has("allowOtherPlayers"));
        // Reaches 38400, but the permission is written when the progress is loaded, hence one more
        // start before it is checked.
        settings.SetExperience(1);
    });
    game.Start();
    game.Do([] { EXPECT_EQ(Game::Current()->preferences.GetInt("allowOtherPlayers"), 1); });
}

TEST_F(Progress, MatchesBringExperienceAndRanks) {
    game.With([](AppSettings& settings) {
        settings.ranks = {{.id = 1, .minExp = 0}, {.id = 2, .minExp = 1000}, {.id = 3, .minExp = 5000}};
        // One below the lowest rank, one below a limit, exactly on it, and beyond the last.
        for (const auto& [experience, rank] : {std::pair{-1, 1}, {999, 1}, {1000, 2}, {7000, 3}})
            EXPECT_EQ(settings.GetRank(experience).id, rank) << experience;

        settings.extraExp = 10;
        // 10 extra and 95 / 10 * 2 = 18 make 28. The extra is only shown: the next call adds 18.
        EXPECT_EQ(settings.GetAddedExpPoints(95, true), 28);
        EXPECT_FALSE(settings.AddExperiencePoints(95, true));
        // -5 / 10 is 0 in whole numbers, so a small loss takes nothing away.
        EXPECT_FALSE(settings.AddExperiencePoints(-5, false));
        EXPECT_EQ(settings.totalExpPoints, 18);
        // 982 more on top of 18 is exactly 1000, where the second rank begins.
        EXPECT_TRUE(settings.AddExperiencePoints(9820, false));

        // Without ranks experience still grows, from 1000 to 1001, but no new rank can be
        // reported.
        settings.ranks.clear();
        EXPECT_FALSE(settings.AddExperiencePoints(10, false));
        EXPECT_EQ(settings.totalExpPoints, 1001);
    });
}

// Runs through what may be saved for a level and which win comes next, and checks what is saved
// after it.
TEST_F(Progress, ALevelKeepsItsHardestWin) {
    using enum Difficulty;
    struct Case {
        const char* before;
        Difficulty won;
        bool wasCompleted;
        const char* after;
    };
    // The case without an earlier entry must come first, since the others leave one behind. A
    // custom win replaces a bare "L" but not L_Easy, L_Normal or L_Hard, while L_Custom gives way
    // to Easy and Hard. An ending that is no difficulty, as in "L_odd", is left alone.
    const Case cases[] = {
        {nullptr, Normal, false, "L_Normal"},    {"L", Easy, false, "L_Easy"},
        {"L_Easy", Easy, true, "L_Easy"},        {"L_Easy", Normal, false, "L_Normal"},
        {"L_Hard", Normal, true, "L_Hard"},      {"L_Hard", Custom, true, "L_Hard"},
        {"L_Hard", Insane, false, "L_Insane"},   {"L_Insane", Hard, true, "L_Insane"},
        {"L_Normal", Custom, false, "L_Normal"}, {"L_Custom", Easy, false, "L_Easy"},
        {"L_Easy", Custom, false, "L_Easy"},     {"L", Custom, false, "L_Custom"},
        {"L_Custom", Hard, false, "L_Hard"},     {"L_odd", Insane, false, "L_odd"},
    };
    game.With([&](AppSettings& settings) {
        for (const Case& one : cases) {
            if (one.before)
                Saved::Write("Lcompleted", one.before);
            EXPECT_EQ(Win("L", one.won), one.wasCompleted) << one.before << " " << NameOf(one.won);
            EXPECT_EQ(SavedText("Lcompleted"), one.after);
        }
        // Fourteen wins of the same level still make one entry.
        EXPECT_THAT(settings.completedLevels, ElementsAre("L"));
    });
}

TEST_F(Progress, WinsOfAnEarlierRunCount) {
    game.With([](AppSettings& settings) {
        for (const char* level :
             {"Holodeck", "Outpost", "Refinery", "Protect", "Frozen Caves", "players-map"})
            Win(level, Difficulty::Hard);
        // One level is still missing; winning it on Easy is enough.
        EXPECT_FALSE(settings.isTitanCompleted());
        Win("Nebula Mountains", Difficulty::Easy);
        // Written past the settings, so the level can come into unlockedLevels only by being
        // loaded at the next start.
        Saved::Write("Snow Hillunlocked", "Snow Hill");
    });
    game.Start();
    game.With([](AppSettings& settings) {
        EXPECT_TRUE(settings.IsTutorialCompleted());
        EXPECT_TRUE(settings.isTitanCompleted());
        EXPECT_FALSE(settings.isBorealCompleted());
        EXPECT_THAT(settings.unlockedLevels, testing::Contains("Snow Hill"));
        // The Hard win from before the restart covers an Easy one, and its entry must stay.
        EXPECT_TRUE(Win("players-map", Difficulty::Easy));
        EXPECT_EQ(SavedText("players-mapcompleted"), "players-map_Hard");
    });
}

TEST_F(Progress, LevelsAreFoundByTheirScenesAndMapsAlsoByName) {
    game.With([](AppSettings& settings) {
        // A scene name of 36 characters, the form in which a player's map has its id here.
        // GetLevel finds such a level by its map name too, but not "Ground", which needs
        // GetLevelByMapName.
        const std::string id(36, 'a');
        settings.levels = {{.sceneName = "gallery/ground", .mapName = "Ground"},
                           {.sceneName = id, .mapName = "Canyon"}};
        EXPECT_EQ(settings.GetLevel("gallery/ground"), &settings.levels[0]);
        EXPECT_FALSE(settings.GetLevel("Ground"));
        EXPECT_EQ(settings.GetLevelByMapName("Ground"), &settings.levels[0]);
        EXPECT_EQ(settings.GetLevel("Canyon"), &settings.levels[1]);
        EXPECT_EQ(settings.GetMapName(id), "Canyon");
        // An unknown name comes back unchanged.
        EXPECT_EQ(settings.GetMapName("Nowhere"), "Nowhere");
        EXPECT_TRUE(settings.CanBePlayed(settings.levels[0]));
        EXPECT_FALSE(settings.CanBePlayed(settings.levels[1]));

        EXPECT_FALSE(settings.IsOfficialMap());
        settings.currentLevel = settings.levels[0];
        EXPECT_TRUE(settings.IsOfficialMap());
        auto& lessons = CreateEmpty("Lessons")->Add<OnBoardingManager>()->achievements;
        lessons = {{.map = "Ground", .achieved = true}, {.map = "Canyon", .achieved = true}};
        settings.ActivateLevelTips();
        // "Ground" is the current level, so its lesson is to be shown again, and that of "Canyon"
        // stays achieved.
        EXPECT_FALSE(lessons[0].achieved);
        EXPECT_TRUE(lessons[1].achieved);
    });
}

// An achievement needs every mission of its planet won at its difficulty or a harder one.
TEST_F(Progress, PlanetsThatAreWonHardEnoughBringTheirAchievementsSoonAfterTheStart) {
    game.With([](AppSettings& settings) {
        settings.achievementsConfig.achievements = {{.id = 1, .reqDif = "Normal"},
                                                    {.id = 2, .reqDif = "Hard"},
                                                    {.id = 3, .reqDif = "Hard"},
                                                    {.id = 4}};
        // The official mission names its scene, "Desert", while its win is recorded under the map
        // name, "Outpost".
        const GalaxyMission outpost{.official = true, .sceneName = "Desert"}, map{.mapId = "players-map"};
        GalaxyGameController::instance->config.planets = {{.achievementId = 1, .missions = {outpost, map}},
                                                          {.achievementId = 2, .missions = {outpost, map}},
                                                          {.achievementId = 3, .missions = {map}}};
        // Normal is enough for planet 1 but not for planet 2, which asks for Hard. Planet 3 has
        // just the map, and Insane is more than the Hard it asks for. Achievement 4 belongs to no
        // planet.
        Win("Outpost", Difficulty::Normal);
        Win("players-map", Difficulty::Insane);
    });
    // The check comes about three seconds after the start: nothing at 2.9, both at 3.1.
    game.Run(2.9f);
    game.With([](AppSettings& settings) { EXPECT_THAT(settings.acquiredAchievements, IsEmpty()); });
    game.Run(0.2f);
    game.With([](AppSettings& settings) {
        // Checking once more must not add the same achievements again.
        settings.CheckAchievements();
        EXPECT_EQ(SavedText("acquiredAchievements"), "1,3,");
    });
}

TEST_F(Progress, OnlyWinsOnAPlanetBringResearchAndTheRewardOfItsBattle) {
    game.With([](AppSettings& settings) {
        GalaxyGameController::instance->config.planets = {
            {.planetId = 7, .missions = {{.official = true, .sceneName = "SnowHill"}}}};
        GalaxyBattlesController::instance->galaxyBattles.ActiveBattles = {
            {.sceneName = "SnowHill", .difficulty = "Hard", .rewardType = "Minerals", .rewardValue = 300}};
        settings.isSinglePlayer = true;
        settings.currentLevel = *settings.GetLevel("Desert");
        // No planet has "Desert" among its missions, so this win brings no research.
        settings.NewMapCompleted("Desert", "Hard", "", false);
        EXPECT_EQ(settings.totalResearchPoints, 0);

        settings.currentLevel = *settings.GetLevel("SnowHill");
        EXPECT_EQ(settings.GetCurrentPlanetId(), "7");
        settings.NewMapCompleted("SnowHill", "Hard", "", false);
        settings.NewMapCompleted("SnowHill", "Normal", "", true);
        settings.NewMapCompleted("SnowHill", "Custom", "", false);
        // A first win on Hard brings 10, a repeated one on Normal 2 and Custom 0.
        EXPECT_EQ(settings.totalResearchPoints, 12);
        EXPECT_EQ(settings.totalMinerals, 300);
        settings.NewMapCompleted("SnowHill", "Hard", "", true);
        EXPECT_EQ(settings.totalMinerals, 300) << "a battle pays once";

        // Played alone, the id that was set comes back, even 0. With others the id is still 0, yet
        // the planet is found by its mission.
        settings.currentPlanetID = 0;
        EXPECT_EQ(settings.GetCurrentPlanetId(), "0");
        settings.isSinglePlayer = false;
        EXPECT_EQ(settings.GetCurrentPlanetId(), "7") << "friends win for it too";
        settings.gameType = GameType::CaptureTheFlag;
        EXPECT_EQ(settings.GetCurrentPlanetId(), "") << "a duel belongs to no planet";
        // A "pid" among the properties of the room decides, even in a duel.
        network->PlayOffline({.properties = {{"pid", "3"}}});
        EXPECT_EQ(settings.GetCurrentPlanetId(), "3");
    });
}

TEST_F(Progress, ARewardPaysWhatItPromises) {
    game.With([](AppSettings& settings) {
        const auto purse = [&] {
            return std::vector{settings.totalResearchPoints, settings.totalMinerals, settings.totalExpPoints};
        };
        std::vector<int> expected{0, 0, 0};
        // The second value is the place in the purse. Expected amounts pile up, so a reward that
        // also changed another total would be noticed.
        for (const auto& [type, place] : {std::pair{"Tech", 0}, {"Minerals", 1}, {"Exp", 2}}) {
            const PlayerReward reward{type, 1234};
            EXPECT_EQ(reward.Promise(), "+1,234");
            EXPECT_EQ(reward.Pay().amount, 1234);
            expected[place] = 1234;
            EXPECT_EQ(purse(), expected) << type;
        }
        // A kind that isn't paid, one that is unknown, and an amount below zero.
        for (const PlayerReward& none : {PlayerReward{"Avatar", 4}, {"Gold", 4}, {"Exp", -4}})
            EXPECT_EQ(none.Pay().amount, 0) << none.type;
        EXPECT_EQ(purse(), expected);
        EXPECT_EQ((PlayerReward{"Avatar", 4}.Promise()), "") << "that is which one, and not how many";
    });
}

TEST_F(Progress, TheNextRewardIsAnotherKindAndMoreOftenResearch) {
    using enum AppSettings::Reward;
    game.With([](AppSettings& settings) {
        std::map<AppSettings::Reward, int> drawn;
        for (int i = 0; i < 900; ++i) {
            // Set back before each draw, so that all 900 start from the same kind.
            settings.currentRewardType = Minerals;
            settings.GetNextReward();
            ++drawn[settings.currentRewardType];
        }
        EXPECT_EQ(drawn[Minerals], 0);
        // Research should come twice as often as experience, so 600 of 900 times. Chance alone
        // strays by about 14, the root of 900 * 2/3 * 1/3, so a margin of 60 is seldom passed.
        EXPECT_NEAR(drawn[Research], 600, 60);

        // With a single kind to choose from, the second draw can't find another and must keep it.
        settings.possibleRewards = {Experience};
        for (int i = 0; i < 2; ++i)
            settings.GetNextReward();
        EXPECT_EQ(SavedText("currentRewardType"), "Experience");
    });
}

}  // namespace
