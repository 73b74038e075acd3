#include "game/editor/NewMap.h"

#include "game/match/TestMatch.h"
#include "game/world/TestLevel.h"
#include "game/world/TestMap.h"

namespace {

class NewMaps : public testing::TestWithParam<GameType> {};

TEST_P(NewMaps, CanBePlayed) {
    using enum GameType;
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    const std::string uid = ann.Ask([] {
        const MapRecords::World map = NewMap(GetParam(), "Valley; north", "Snow");
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        EXPECT_EQ(map.mainGameMode, NameOf(GetParam()));
        return map.UID;
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GetParam(), uid));
    // Those two have gates that nobody starts at, or that are only there on harder difficulties.
    if (GetParam() != Domination && GetParam() != Supremacy)
        ann.game.Do(ExpectStagesToBePlayable);
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    if (GetParam() != Supremacy && GetParam() != CaptureTheFlag)
        EXPECT_TRUE(ann.Sees([] { return !TheDirector().aliveEnemies.empty(); }, 60));
}

INSTANTIATE_TEST_SUITE_P(OfEachMode, NewMaps, testing::ValuesIn(ModesOfMaps),
                         [](const auto& mode) { return std::string(NameOf(mode.param)); });

}  // namespace
