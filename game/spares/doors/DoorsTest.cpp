/*
 * Plays two scripted stories in the effects gallery: a walk into a cave and out again, and a hand
 * that opens a chest.
 */
#include <gtest/gtest.h>

#include "engine/objects/Find.h"
#include "engine/scenery/Model.h"
#include "game/testing/Story.h"

namespace {

TEST(SpareDoors, DoorsLetOneIntoACaveWhichSwitchesWhatIsDrawn) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "gallery/effects");
    const auto isDrawn = [](const char* path) { return FindByPath(path)->Get<Model>()->IsOn(); };
    // Inside and outside are not mere opposites: each needs both models in the right state, so a
    // half-done switch satisfies neither.
    const auto isInside = [&] { return isDrawn("/Cave/Treasure") && !isDrawn("/Cave/Mast"); };
    const auto isOutside = [&] { return !isDrawn("/Cave/Treasure") && isDrawn("/Cave/Mast"); };
    ASSERT_TRUE(ann.Plays("until health > 0 \n walk 7,0,6.5 0.5"));
    // Checked before entering, so that the later change is known to come from the walk into the
    // cave.
    EXPECT_TRUE(ann.Sees(isOutside, 3));
    ASSERT_TRUE(ann.Plays("walk Cave/Middle 0.5 \n until count Cave/Echo is 1"));
    EXPECT_TRUE(ann.Sees(isInside, 1));
    ASSERT_TRUE(ann.Plays("walk 13.7,0,20.8 0.5 \n expect count Cave/Echo is 0"));
    EXPECT_TRUE(ann.Sees(isOutside, 1));
}

TEST(SpareDoors, AHandLiftsTheLidOfAChest) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "gallery/effects");
    // The contents are counted before the lid is touched and again after the lift, so a chest that
    // showed them from the start would fail.
    EXPECT_TRUE(ann.Plays(R"(
        until health > 0
        walk 1.85,0,3.25 0.15
        look Chest/Lid
        expect count Chest/Contents is 0
        reach Chest/Lid
        hold RightGrip
        wait 0.2
        hand right 0,0.3,0.9 0,0,0 0.8
        until count Chest/Contents is 1)"));
}

}  // namespace
