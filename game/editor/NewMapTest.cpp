/*
 * Makes a new map for each mode in two biomes, stores it as the player's own, enters it and starts
 * the match. With seven modes that is 14 tests.
 */
#include "game/editor/NewMap.h"

#include "game/editor/NewLand.h"
#include "game/match/TestMatch.h"
#include "game/world/TestLevel.h"
#include "game/world/TestMap.h"

namespace {

/// On ground, and on decks in space.
class NewMaps : public testing::TestWithParam<std::tuple<GameType, const char*>> {};

TEST_P(NewMaps, CanBePlayed) {
    using enum GameType;
    const auto [mode, biome] = GetParam();
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    // The map is made inside the player's game; only its id comes out, and is what the world is
    // entered with.
    const std::string uid = ann.Ask([&] {
        MapRecords::World map = NewMap(mode, "Valley; north", biome);
        PlaceForOwnMap(map.UID)(ShapeNewLand(map, 1));
        // ASSERT_EQ can't stand in a lambda that returns a value.
        EXPECT_EQ(map.mainGameMode, NameOf(mode));
        return map.UID;
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", mode, uid));
    // Those two have gates that nobody starts at, or that are only there on harder difficulties.
    if (mode != Domination && mode != Supremacy)
        ann.game.Do(ExpectStagesToBePlayable);
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    // In the other modes at least one enemy has to be alive at some moment before the wait ends.
    if (mode != Supremacy && mode != CaptureTheFlag)
        EXPECT_TRUE(ann.Sees([] { return !TheDirector().aliveEnemies.empty(); }, 60));
}

INSTANTIATE_TEST_SUITE_P(OfEachMode, NewMaps,
                         testing::Combine(testing::ValuesIn(ModesOfMaps), testing::Values("Snow", "Space")),
                         [](const auto& test) {
                             // GoogleTest takes only letters, digits and underscores in these
                             // names, as in "DefenseInSnow".
                             return std::string(NameOf(std::get<0>(test.param))) + "In" + std::get<1>(test.param);
                         });

}  // namespace
