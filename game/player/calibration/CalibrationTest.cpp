/*
 * Plays a headset user through scripts that set the real height of the head, and checks the view
 * and the saved lift that follow. The avatar's eyes are at 1.7, so each expected lift is 1.7 less
 * the real height. The waits are fitted to the looks of PlayerAutoCalibrate, so whoever changes
 * its times must fit them anew.
 */
#include <gtest/gtest.h>

#include "engine/objects/Create.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/Saved.h"
#include "game/player/calibration/CalibrationWindow.h"
#include "game/testing/Yard.h"

namespace {

// Above the rig's own floor and with the lift in it: what the player sees, not the real height
// that the scripts set.
float EyeHeight() {
    return Yard::Rig().centerEyeAnchor->transform.Position().y - Yard::Rig().transform.Position().y;
}

float SavedOffset() {
    float offset = 0;
    Saved::Read(AppSettings::playerOffsetPrefKey, offset);
    return offset;
}

TEST(Calibration, TheSeatedAreLiftedInTheHangarAndLoweredWhenTheyStandUp) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    // Within the range that the regular check leaves alone.
    ASSERT_TRUE(ann.Plays("head 0,1.5,0 \n until shown \"Measuring your height\" \n wait 3"));
    EXPECT_NEAR(ann.Ask(EyeHeight), 1.7f, 0.01f);
    EXPECT_NEAR(ann.Ask(SavedOffset), 0.2f, 0.01f);
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Your height is set"); })) << "Nobody has asked.";
    ann.game.Do([] { Yard::Rig().object.GetBelow<CalibrationWindow>(Inactive::Include)->MeasureAndTell(); });
    EXPECT_TRUE(ann.Plays("until shown \"Your height is set\""));

    ASSERT_TRUE(ann.Plays("head 0,1.9,0 \n until time > 15.5"));
    EXPECT_NEAR(ann.Ask(EyeHeight), 1.7f, 0.01f);

    ann.game.Do([] { AppSettings::instance->SeatedMode = true; });
    // Two looks, a second apart, must both find the eyes low: 1.4 with the old lift of -0.2 makes
    // 1.2.
    ASSERT_TRUE(ann.Plays("head 0,1.4,0 \n wait 2.5"));
    EXPECT_NEAR(ann.Ask(EyeHeight), 1.7f, 0.01f) << "who has chosen to sit needn't wait";
    // The lift of 0.3 brings the eyes to 1.8 and then 1.4, both out of range, but the one quick
    // calibration for the seated has been used up.
    for (const char* moves : {"head 0,1.5,0 \n wait 2.5", "head 0,1.1,0 \n wait 2.5"}) {
        ASSERT_TRUE(ann.Plays(moves));
        EXPECT_NEAR(ann.Ask(SavedOffset), 0.3f, 0.01f) << "who sits may move";
    }
    ASSERT_TRUE(ann.Plays("head 0,1.9,0 \n until time > 30.5"));
    EXPECT_NEAR(ann.Ask(SavedOffset), -0.2f, 0.01f);
    // The check at 45 seconds finds the eyes far too low, but they have been there for about one
    // second and not for four.
    ASSERT_TRUE(ann.Plays("until time > 44 \n head 0,0.9,0 \n until time > 46.5 \n head 0,1.9,0 \n wait 1"));
    EXPECT_NEAR(ann.Ask(SavedOffset), -0.2f, 0.01f) << "who picks something up has not sat down";

    ASSERT_TRUE(ann.Plays("tap F6"));
    ann.game.Do([] { Yard::Rig().CalibrateAvatar(); });
    ASSERT_TRUE(ann.Plays("wait 0.3"));
    EXPECT_NEAR(ann.Ask(EyeHeight), 1.7f, 0.01f);
    EXPECT_NEAR(ann.Ask(SavedOffset), -0.2f, 0.01f) << "a flat screen measures nothing";
}

TEST(Calibration, TellsTheSmallThatTheyStandAndTheTallThatTheySit) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("until shown \"Measuring your height\" \n wait 3"));
    // At 1.4 the lift is 0.3, just under the 0.35 from which a player counts as seated. At 1.3 it
    // is 0.4, told as 40 cm.
    for (const auto& [eyes, words] :
         {std::pair("1.4", "You see as you do standing"), {"1.3", "You see 40 cm higher"}}) {
        ASSERT_TRUE(ann.Plays("head 0," + std::string(eyes) + ",0 \n wait 0.5"));
        ann.game.Do([] {
            // As while one sets it in the middle of a match.
            Game::Current()->clock.scale = 0;
            Yard::Rig().object.GetBelow<CalibrationWindow>(Inactive::Include)->MeasureAndTell();
        });
        EXPECT_TRUE(ann.Plays("until shown \"" + std::string(words) + "\""));
        ann.game.Do([] { Game::Current()->clock.scale = 1; });
    }
}

TEST(Calibration, GivesTimeToStandUprightAlsoWhereAFrameTakesLong) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("until shown \"Measuring your height\""));
    // As the first ones of the game do.
    ann.game.Step(3);
    // Counted in full, the long frame would use up the 2.4 seconds of reading and countdown at
    // once.
    EXPECT_TRUE(ann.Plays("wait 1 \n expect shown \"Measuring your height\""));
}

TEST(Calibration, MeasuresAlsoWhoDoesFineWorkOnATable) {
    Yard yard;
    yard.player.game.Do([] {
        CreateEmpty("Rules")->Add<PlaceRules>()->isOnTable = true;
        Yard::Rig().SetEditorClimber(true);
    });
    ASSERT_TRUE(yard.Plays("head 0,1.3,0 \n wait 0.2"));
    yard.player.game.Do([] { Yard::Rig().CalibrateAvatar(); });
    ASSERT_TRUE(yard.Plays("wait 0.3"));
    EXPECT_NEAR(yard.player.Ask(SavedOffset), 0.4f, 0.01f);
}

}  // namespace
