/*
 * Checks the text form of a map, the keys for its missions and the choice of waves for a
 * difficulty. The cases for waves go through World::WavesOf, so they cover the choice of the
 * source together with the numbers worked out from it.
 */
#include "game/world/map/MapRecords.h"

#include <gmock/gmock.h>

namespace {

using World = MapRecords::World;
using enum MatchSettings::Difficulty;

// Reads a text with an unknown key and few known ones, to show that the first does no harm and
// that the missing ones appear with their defaults when written.
TEST(MapRecord, KeepsItsFormOfText) {
    const World empty = World::LoadFromJSON(
        R"({"unknown": 1, "stages": [{"Targets": [{"Position": {"x": 1.5, "y": 2, "z": 3}}]}]})");
    const std::string text = World::ToJSON(empty);
    EXPECT_THAT(text, testing::StartsWith(R"({"UID":"","title":"","description":"","mainGameMode":"")"));
    for (const char* part : {R"("Position":{"x":1.5,)", R"("respawnLimit":-1)", R"("jetpackDisabled":-1)",
                             R"("autoDifficulties":true)", R"("staticBatching":true)", R"("holesIndexL":[])",
                             R"("Waves":{"waves":[],"Difficulty":""})"})
        EXPECT_THAT(text, testing::HasSubstr(part));
    // Text that was written once must come back unchanged after another reading and writing, so
    // nothing may get lost or move on the way.
    EXPECT_EQ(World::ToJSON(World::LoadFromJSON(text)), text);
    EXPECT_ANY_THROW(World::LoadFromJSON("{"));

    EXPECT_EQ(World{.sceneAssetBundle = "https://maps.example/a/town?v=2"}.SceneAssetBundleFile(),
              "town-win64");
    EXPECT_EQ(World{.sceneAssetBundle = "town"}.SceneAssetBundleFile(), "town-win64");
}

TEST(MapRecord, AsksForNoTurretsWhereItForbidsThem) {
    MapRecords::WorldGamePlayParameters rules;
    EXPECT_EQ(rules.MissionOfMode("Defense"), "DefenseDescription");
    // A list without "Turret" forbids turrets; the empty list before it allowed them.
    rules.allowedUnits = {"Wall"};
    EXPECT_EQ(rules.MissionOfMode("Defense"), "DefenseWithoutTurrets");
    EXPECT_EQ(rules.MissionOfMode("Conquer"), "ConquerDescription");
}

TEST(MapRecord, DerivesOtherDifficultiesFromTheMainOne) {
    const struct {
        const char* main;
        MatchSettings::Difficulty asked;
        int bosses, bossesThen;
        // The last row leaves Custom untouched. Hard from Insane keeps 1 boss and limits 3 to 2,
        // while Hard from Normal doubles 1 to 2.
        float gap, bonus;
    } cases[] = {{"Normal", Easy, 3, 1, 3, -0.5f},  {"Normal", Normal, 3, 3, 7, 0.9f},
                 {"Easy", Normal, 3, 1, 2, -0.3f},  {"Normal", Hard, 1, 2, 1, 0},
                 {"Insane", Hard, 1, 1, 1, 0},      {"Insane", Hard, 3, 2, 1, 0},
                 {"Normal", Insane, 2, 4, 1, 0.4f}, {"Normal", Insane, INT_MAX, 6, 1, 0.4f},
                 {"Normal", Custom, 3, 3, 7, 0.9f}};
    for (const auto& one : cases) {
        const World map{.mainDifficulty = one.main};
        // The gap of 7 and the bonus of 0.9 occur in no row of the table, so a wave that was left
        // alone can be told from one that was fitted.
        const MapRecords::WorldStage stage{
            .Waves = {{{.bossesToSpawn = one.bosses, .secondsBetweenEnemies = 7, .hpBonus = 0.9f}}}};
        const Wave wave = map.WavesOf(stage, one.asked).waves.at(0);
        EXPECT_EQ(std::tuple(wave.bossesToSpawn, wave.secondsBetweenEnemies, wave.hpBonus),
                  std::tuple(one.bossesThen, one.gap, one.bonus))
            << one.main << " as " << NameOf(one.asked);
    }
}

TEST(MapRecord, PlaysWrittenDifficultiesWhereItHasThem) {
    World map{.mainDifficulty = "Normal", .autoDifficulties = false};
    MapRecords::WorldStage stage;
    stage.SetWaveConfig({{{.name = "main"}}}, "Normal", "Normal");
    stage.SetWaveConfig({{{.name = "old"}}}, "Insane", "Normal");
    // The second list for Insane must replace the first, not stand beside it.
    stage.SetWaveConfig({{{.name = "new"}}}, "Insane", "Normal");
    EXPECT_EQ(stage.OtherDifficulties.size(), 1u);
    EXPECT_EQ(map.WavesOf(stage, Insane).waves.at(0).name, "new");
    EXPECT_EQ(map.WavesOf(stage, Hard).waves.at(0).name, "main");
    // The editor gets nothing for Hard, even with autoWaves on, while the match above fell back to
    // the main list.
    EXPECT_FALSE(stage.GetWaveConfig(Hard, "Normal", true, true));
    map.supportsMultipleDifficulties = false;
    EXPECT_EQ(map.WavesOf(stage, Insane).waves.at(0).name, "main");
}

}  // namespace
