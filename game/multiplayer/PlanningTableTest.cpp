#include "engine/objects/Find.h"
#include "game/interaction/Grabbable.h"
#include "game/interaction/SnapDropZone.h"
#include "game/testing/Story.h"

namespace {

std::string SeatOf(const char* figure) {
    const Ref<SnapDropZone> seat = FindByName(figure)->Get<Grabbable>()->StoredDropZone();
    return seat ? seat->object.Name() : "none";
}

}  // namespace

TEST(PlanningTable, AFigureSnapsIntoTheSeatOverWhichItIsLetGoForAllAndForNewcomers) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby));
    const std::string joins = "press \"Join a game\" \n press Ann \n until scene is Lobby \n wait 1";
    Story::Player& bob = story.Add("Bob");
    ASSERT_TRUE(bob.Plays(joins));
    EXPECT_EQ(bob.Ask([] { return SeatOf("Droid"); }), "Seat 10");

    ASSERT_TRUE(ann.Plays(R"(
        walk Droid 0.6
        reach Droid right
        wait 0.1
        hold RightGrip
        wait 0.3)"));
    EXPECT_TRUE(bob.Sees([] { return SeatOf("Droid") == "none"; }));
    ASSERT_TRUE(ann.Plays(R"(
        reach "Seat 1" right
        wait 0.3
        release RightGrip)"));
    const auto hasMoved = [] { return SeatOf("Droid") == "Seat 1"; };
    EXPECT_TRUE(ann.Ask(hasMoved));
    EXPECT_TRUE(bob.Sees(hasMoved));
    Story::Player& cyd = story.Add("Cyd");
    ASSERT_TRUE(cyd.Plays(joins));
    EXPECT_TRUE(cyd.Ask(hasMoved));
    EXPECT_EQ(cyd.Ask([] { return SeatOf("Tank"); }), "Seat 8");
}

TEST(PlanningTable, AtAFlatScreenAFigureGoesWhereItsPlayerLooks) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby + R"(
        wait 1
        hold S
        wait 0.95
        release S
        look Droid
        wait 0.2
        tap G
        wait 0.5
        look "Seat 1"
        wait 0.2
        tap G
        wait 0.2)"));
    EXPECT_EQ(ann.Ask([] { return SeatOf("Droid"); }), "Seat 1");
}
