/*
 * Lets scripted players share a lobby and checks in which seat of the planning table a figure
 * stands. Scripts move hands, keys and gaze step by step, and the questions are then put to a
 * chosen player's own game, so that the one who moves a figure, those who watch and those who come
 * later can be compared. Figures are moved with a headset in the first two tests and at a flat
 * screen in the others.
 */
#include "engine/objects/Find.h"
#include "game/interaction/Grabbable.h"
#include "game/interaction/SnapDropZone.h"
#include "game/testing/Story.h"

namespace {

// Gives "none" while the figure is in no seat, as when it is held. The figure itself must exist,
// since the search result is used unchecked.
std::string SeatOf(const char* figure) {
    const Ref<SnapDropZone> seat = FindByName(figure)->Get<Grabbable>()->StoredDropZone();
    return seat ? seat->object.Name() : "none";
}

}  // namespace

TEST(PlanningTable, AFigureSnapsIntoTheSeatOverWhichItIsLetGoForAllAndForNewcomers) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby));
    // Shared by the two who join, so that they differ only in when they come. The steps are
    // separated by line breaks.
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
    // Bob must see the seat given up while Ann still holds the figure, not only once it lands.
    EXPECT_TRUE(bob.Sees([] { return SeatOf("Droid") == "none"; }));
    ASSERT_TRUE(ann.Plays(R"(
        reach "Seat 1" right
        wait 0.3
        release RightGrip)"));
    const auto hasMoved = [] { return SeatOf("Droid") == "Seat 1"; };
    EXPECT_TRUE(ann.Ask(hasMoved));
    EXPECT_TRUE(bob.Sees(hasMoved));
    // Cyd saw none of the moves, so the seat has to reach a newcomer as a state. The untouched
    // Tank shows that the others keep their places.
    Story::Player& cyd = story.Add("Cyd");
    ASSERT_TRUE(cyd.Plays(joins));
    EXPECT_TRUE(cyd.Ask(hasMoved));
    EXPECT_EQ(cyd.Ask([] { return SeatOf("Tank"); }), "Seat 8");
}

TEST(PlanningTable, AFigureThatIsLetGoBetweenTheSeatsStandsInTheNearest) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby + R"(
        walk Droid 0.6
        reach Droid right
        wait 0.1
        hold RightGrip
        wait 0.3
        hand right 0.1,-0.4,0.75
        wait 0.3)"));
    // Makes sure that the figure really left its seat, or the check after the release would pass
    // without any move.
    ASSERT_EQ(ann.Ask([] { return SeatOf("Droid"); }), "none");
    ASSERT_TRUE(ann.Plays("release RightGrip \n wait 0.2"));
    // Any seat will do; which one is nearest isn't checked.
    EXPECT_NE(ann.Ask([] { return SeatOf("Droid"); }), "none") << "It would fall over, or into the table.";
}

TEST(PlanningTable, AtAFlatScreenAFigureGoesWhereItsPlayerLooks) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    // The same key takes up the figure that is looked at and then puts it into the seat that is
    // looked at. The short waits give each look time to take effect before the key.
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

TEST(PlanningTable, AFigureGoesFromHandToHandAndAllSeeItsSeat) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby));
    Story::Player& bob = story.Add("Bob");
    ASSERT_TRUE(bob.Plays("press \"Join a game\" \n press Ann \n until scene is Lobby \n wait 2"));
    // Judged by height, because this asks whether the figure was lifted, which an empty seat alone
    // wouldn't show.
    const auto isHeld = [] { return FindByName("Brute")->transform.Position().y > 1.1f; };
    const auto hasMoved = [] { return SeatOf("Brute") == "Seat 1"; };
    const auto isBack = [] { return SeatOf("Brute") == "Seat 2"; };

    // The newcomer goes first and the host second. Each round ends with the figure back in Seat 2,
    // so the second starts from where the first did.
    for (const auto& [player, other] : {std::pair{&bob, &ann}, {&ann, &bob}}) {
        SCOPED_TRACE(player == &bob ? "Bob" : "Ann");
        ASSERT_TRUE(player->Plays(R"(
            hold S
            wait 0.3
            release S
            look Brute
            wait 0.2
            walk Brute 1.3
            look Brute
            wait 0.2
            tap G)"));
        EXPECT_TRUE(player->Sees(isHeld));
        EXPECT_TRUE(other->Sees(isHeld));
        ASSERT_TRUE(player->Plays("look \"Seat 1\" \n wait 0.2 \n tap G"));
        EXPECT_TRUE(player->Sees(hasMoved));
        EXPECT_TRUE(other->Sees(hasMoved));
        // The way back starts from a seat that the player has just filled, so a figure must also
        // come loose again after a move.
        ASSERT_TRUE(player->Plays(R"(
            look Brute
            wait 0.2
            tap G
            wait 0.2
            look "Seat 2"
            wait 0.2
            tap G)"));
        EXPECT_TRUE(player->Sees(isBack));
        EXPECT_TRUE(other->Sees(isBack));
    }
}
