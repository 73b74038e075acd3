/*
 * Checks the shipped tables and settings against what the code expects of them, inside a started
 * game. Each test reaches the loaded AppSettings through game.With and compares rows with
 * constants, enumerations and other tables. Two helpers carry the general checks: one looks for
 * repeated values in a column, the other for keys in the files that no member answers to. A
 * failure here usually calls for a change in the content or in the code that names it.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>
#include <set>

#include "engine/content/Content.h"
#include "engine/data/ParseJson.h"
#include "engine/data/Records.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/tables/ArmoryUpgradesConfiguration.h"
#include "game/foundation/tables/AvatarsConfiguration.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/tables/TechUpgradesConfiguration.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/testing/ManagedGame.h"

// What the code takes for granted of the content that players start with.

namespace {

// GoogleTest builds a new fixture for each test, so every test starts a ManagedGame of its own.
// Tests below change the settings, for example the game type and the completed levels.
class Tables : public testing::Test {
protected:
    void SetUp() override { game.Start(); }

    ManagedGame game;
};

// Inserting into the set reports false for a value that is already there, which ends the search at
// the first repetition. An empty table passes.
template <class Row, class Field>
bool AllDiffer(const std::vector<Row>& rows, Field Row::* field) {
    std::set<Field> seen;
    return std::ranges::all_of(rows, [&](const Row& row) { return seen.insert(row.*field).second; });
}

/// Reading ignores keys that it doesn't know, so a misspelt one would go unseen.
template <class Table>
void ExpectOnlyKnownKeys(const Table& table, const TextAsset& file) {
    // The loaded table is written back to JSON to learn which keys its Describe methods know. The
    // file's own text is then held against them.
    const Json known = ParseJson(ToJson(table), "table");
    const Json written = ParseJson(Game::Current()->content.ReadText(file), file.name);
    // The first known row serves as the pattern for all rows, so there has to be one: front() of
    // an empty array is undefined. A failed ASSERT leaves only this helper, and the caller goes on
    // to the next table.
    ASSERT_FALSE(known.front().empty()) << file.name;
    // Taking front() reaches the list of rows without knowing its key, which differs from table to
    // table.
    for (const Json& row : written.front())
        for (const auto& [key, value] : row.items())
            EXPECT_TRUE(known.front().front().contains(key)) << file.name << ": " << key;
}

TEST_F(Tables, AreReadWhole) {
    game.With([](AppSettings& s) {
        ExpectOnlyKnownKeys(s.structuresConfig, s.structuresConfigJson);
        ExpectOnlyKnownKeys(s.weaponConfig, s.weaponsConfigJson);
        ExpectOnlyKnownKeys(s.armoryUpgradesConfig, s.armoryUpgradesJson);
        ExpectOnlyKnownKeys(s.techUpgradesConfig, s.techUpgradesJson);
        ExpectOnlyKnownKeys(s.avatarsConfig, s.avatarsConfigJson);
        ExpectOnlyKnownKeys(s.achievementsConfig, s.achievementsConfigJson);
    });
}

TEST_F(Tables, PlayersStartWithoutTheMakersSwitches) {
    game.With([](AppSettings& s) {
        EXPECT_THAT(
            (std::vector{s.DebugMode, s.GodMode, s.invincible, s.UnlimitedResources, s.UnlockAllWeapons,
                         s.UnlockAllLevels, s.UnlockAllAvatars, s.OnlyOneEnemy, s.ScreenShotsEnabled,
                         s.SpectatorCameraEnabled, s.flyCamEnabled, s.DedicatedServer}),
            testing::Each(false));
    });
}

TEST_F(Tables, RanksModesAndColoursAreComplete) {
    game.With([](AppSettings& settings) {
        // A player without experience needs a rank too, so the first has to begin at 0.
        EXPECT_EQ(settings.ranks.at(0).minExp, 0);
        // A rank is reached at exactly its minExp, and ids count from 1 in the order of the rows:
        // the row at index 2 must come back with id 3.
        for (std::size_t i = 0; i < settings.ranks.size(); ++i)
            EXPECT_EQ(settings.GetRank(settings.ranks[i].minExp).id, i + 1);
        for (const auto& [name, value] : EnumerationOf<GameType>().Values()) {
            // Set to a value outside the modes first, so that a mode left over from the previous
            // round can't pass for a successful SetGameConfig.
            settings.gameType = GameType(-1);
            settings.SetGameConfig(name);
            EXPECT_EQ(settings.gameType, GameType(value)) << name << " has no row in ModeTraits.cpp";
        }
        EXPECT_EQ(settings.playerColors.size(), 8);
        EXPECT_EQ(settings.playerHealthBars.size(), 8);
        EXPECT_GT(settings.botNames.size(), 8);
    });
}

TEST_F(Tables, TheCampaignLeadsFromTheTutorialThroughEveryLevel) {
    using Level = AppSettings::LevelsData;
    game.With([](AppSettings& settings) {
        ASSERT_TRUE(AllDiffer(settings.levels, &Level::sceneName) &&
                    AllDiffer(settings.levels, &Level::mapName));
        for (const Level& level : settings.levels) {
            EXPECT_GT(level.maxPlayers, 0) << level.mapName;
            // From name to value and back: only the exact name of a mode returns unchanged.
            EXPECT_EQ(NameOf(ValueOf<GameType>(level.defaultGameMode)), level.defaultGameMode);
        }

        // Whoever finishes one of the two early levels must be able to pay for at least one piece
        // of research.
        const auto cheapest = std::ranges::min(settings.techUpgradesConfig.techUpgrades, {},
                                               &TechUpgradesConfiguration::UpgradesData::cost);
        for (const char* early : {CoreSceneLoader::RescueIntroScene, "DesertIntro"})
            EXPECT_GE(settings.GetLevel(early)->researchReward, cheapest.cost) << early;
        // Follows the chain from level to level until one names no successor. The scene name finds
        // the next level, and its map name must agree with the one that the previous level gives.
        for (const Level* level = settings.GetLevel("Tutorial"); !level->nextLevel.empty();) {
            const Level* next = settings.GetLevel(level->nextLevelSceneName);
            ASSERT_TRUE(next && next->mapName == level->nextLevel) << level->mapName;
            // Marks the level as completed; true means that it already was, so a chain that closes
            // on itself fails here instead of running for ever. If the last level led back to the
            // tutorial, the tutorial would be marked once and the level after it would stop the
            // walk.
            ASSERT_FALSE(settings.SetLevelCompleted(next->mapName, "Normal")) << "a circle";
            level = next;
        }
        // Compares the number of levels completed with the number flagged as campaign levels. A
        // flagged level to which no other leads would be missing from the first.
        EXPECT_EQ(settings.completedLevels.size(),
                  std::ranges::count(settings.levels, true, &Level::campaignLevel));
        EXPECT_TRUE(settings.isTitanCompleted() && settings.isBorealCompleted());
    });
}

TEST_F(Tables, StructuresAndWeaponsStandWhereTheCodeLooksForThem) {
    game.With([](AppSettings& settings) {
        const StructuresConfiguration& table = settings.structuresConfig;
        EXPECT_TRUE(AllDiffer(table.structures, &StructuresConfiguration::StructureData::name));
        // Rewards name a structure by its place and other code by its id, so both must be the same
        // number. This also rules out ids that occur twice.
        for (std::size_t place = 0; place < table.structures.size(); ++place)
            EXPECT_EQ(table.structures[place].id, place);
        // Ids 3, 13 and 14 are also constants in StructureData; a row that moved would hand their
        // special rules to another structure.
        for (const auto& [id, name] : {std::pair{3, "MineralExtractor"},
                                       {5, "CombatDroid"},
                                       {8, "TRepeater"},
                                       {13, "Beacon"},
                                       {14, "Armory"}})
            EXPECT_EQ(table.structures.at(id).name, name);
        for (const int dropped : {8, 10, 12, 15})
            EXPECT_EQ(table.structures.at(dropped).actorType, "Bot");

        // At least one weapon must be allowed in crates.
        EXPECT_TRUE(FindIn(settings.weaponConfig.weapons, &WeaponsConfiguration::WeaponData::reward, true));
    });
}

TEST_F(Tables, ResearchAndAvatarsAskOnlyForWhatThereIs) {
    game.With([](AppSettings& settings) {
        // Generic because armory upgrades and research have different row types and different ways
        // to find an id. The result of find only has to be usable as a condition.
        const auto expectChains = [](const auto& rows, const auto& find) {
            for (const auto& row : rows)
                for (const std::vector<int>& others : {row.prevUpgradesRequired, row.greaterLevels}) {
                    // "None" is written as -1, not as an empty list: {-1} passes, {} fails, and so
                    // does a row that names its own id or one that can't be found.
                    EXPECT_FALSE(others.empty()) << row.name;
                    for (const int other : others)
                        EXPECT_TRUE(other == -1 || (other != row.id && find(other))) << row.name;
                }
        };
        expectChains(settings.armoryUpgradesConfig.armoryUpgrades,
                     [&](int id) { return settings.GetUpgradeById(id); });
        const TechUpgradesConfiguration& tree = settings.techUpgradesConfig;
        expectChains(tree.techUpgrades, [&](int id) { return tree.FindById(id); });
        // Both loops include their last id, so 9 here and 15 below must exist as well.
        for (int id = 2; id <= 9; ++id)
            EXPECT_TRUE(settings.GetUpgradeById(id)) << id;
        for (int id = 0; id <= 15; ++id)
            EXPECT_TRUE(tree.FindById(id)) << id;

        // 0 asks for no achievement and therefore needs no row.
        const auto isKnown = [&](int id) { return id == 0 || settings.achievementsConfig.FindById(id); };
        for (const auto& tech : tree.techUpgrades)
            EXPECT_TRUE(isKnown(tech.reqAchievement)) << tech.name;
        for (const auto& avatar : settings.avatarsConfig.avatars)
            EXPECT_TRUE(isKnown(avatar.achievementId)) << avatar.name;
    });
}

}  // namespace
