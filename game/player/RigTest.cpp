/*
 * Plays the player's rig through scripted input and checks where the eyes, hands, menus and pauses
 * end up. The fixture builds a bare floor and wall for walking; the other tests use a Story, whose
 * players follow short scripts of taps and waits. State is read and changed inside the game
 * through Do and Ask, and a script that fails stops its test by ASSERT. Several tests run two
 * variants in one story, so each pass starts from what the one before has left.
 */
#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/objects/Create.h"
#include "engine/physics/BoxCollider.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/Story.h"
#include "game/testing/WholeGame.h"
#include "game/weapons/selector/UIWeaponSelectorController.h"

namespace {

/// A player on a wide floor, with a wall five metres ahead.
class Rig : public testing::Test {
protected:
    // The scripted source is in place before the rig is made, and the short run at the end lets
    // the first frames pass before a test begins.
    void SetUp() override {
        game.Do([&] {
            input->sources = {player};
            // The centre lies half the thickness below zero, so the floor's top is at height 0.
            Block({0, -0.5f, 0}, {100, 1, 100});
            // The centre at 5.5 less half the depth of 1 puts the near face at z = 5. The wall
            // reaches from x = -2 to x = 2.
            Block({0, 2, 5.5f}, {4, 4, 1});
            Create(*Template("Managers"));
            Create(*Template("Player rig"));
        });
        game.Run(0.1f);
    }
    static void Block(Vector3 place, Vector3 size) {
        const Ref<SceneObject> block = CreateEmpty("Block", {.position = place});
        block->transform.SetLocalScale(size);
        block->Add<BoxCollider>();
    }
    // Runs a little longer than the deed, 2.1 seconds for one of 2, so that its last frame has
    // taken effect when the eyes are read.
    Vector3 EyesAfter(const ScriptedInput::Deed& deed) {
        player->Do(deed);
        game.Run(deed.seconds + 0.1f);
        Vector3 eyes;
        game.Do([&] { eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position(); });
        return eyes;
    }

    WholeGame game;
    std::shared_ptr<ScriptedInput> player = std::make_shared<ScriptedInput>();
};

TEST_F(Rig, WalksUpToAWallAndWhereItLooks) {
    const Vector3 atWall = EyesAfter({.seconds = 2, .hold = {Key::W}});
    // The face of the wall is at 5, so the eyes are held 0.3 metres before it.
    EXPECT_NEAR(atWall.z, 4.7f, 0.05f);
    EXPECT_NEAR(atWall.y, 1.7f, 0.05f);

    // Without the right button the mouse must not turn the view. If this counted at the rate used
    // below, it would add 42 degrees, and the walk would end near x = 5.6.
    EyesAfter({.seconds = 0.2f, .moveMouse = {300, 0}});
    // At 0.14 degrees for each unit, about 643 units make a quarter turn to the right.
    EyesAfter({.seconds = 0.2f, .hold = {Key::MouseRight}, .moveMouse = {90 / 0.14f, 0}});
    const Vector3 aside = EyesAfter({.seconds = 1, .hold = {Key::W}});
    // One second covers about 7.5 metres, past the wall's end at x = 2. That z hasn't changed
    // shows that the turn was a full 90 degrees.
    EXPECT_NEAR(aside.x, 7.5f, 0.2f);
    EXPECT_NEAR(aside.z, 4.7f, 0.1f);
}

TEST(RigInTheHangar, HasNoMenuOfTheBattleAndNoViewFromAbove) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    // Switched on so that the setting can't be the reason why the view from above stays away.
    ann.game.Do([] { AppSettings::instance->minmapShowsTacticalView = true; });
    ASSERT_TRUE(ann.Plays("wait 1 \n tap LeftMenu \n tap LeftUpper \n wait 0.5"));
    ann.game.Do([] {
        EXPECT_FALSE(ZelvorPlayerController::instance->contextualUIOpen);
        EXPECT_FALSE(ZelvorPlayerController::instance->climbingEnabled);
    });
}

TEST(RigButtons, SwapTheHandMenuAndTheSelectorWithoutLosingEither) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("wait 1"));
    // Both passes share one story, so each has to leave the menu and the selector as it found
    // them.
    for (const bool areSwapped : {false, true}) {
        ann.game.Do([&] { AppSettings::instance->ContextualRight = areSwapped; });
        const std::string menu = areSwapped ? "tap LeftLower" : "tap RightLower",
                          selector = areSwapped ? "tap RightLower" : "tap LeftLower";
        ASSERT_TRUE(ann.Plays(menu + "\n wait 0.3"));
        EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->contextualUIOpen; }));
        // The menu's button is tapped a second time before the selector's, so that the selector
        // opens without the menu.
        ASSERT_TRUE(ann.Plays(menu + "\n wait 0.3 \n" + selector + "\n wait 0.3"));
        EXPECT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->weaponSelector->IsOpen(); }));
        ASSERT_TRUE(ann.Plays(selector + "\n wait 0.3"));
    }
}

// Turns the head far aside first. A rig that only copied the place's rotation would leave the eyes
// looking past it by the angle of the head.
TEST(RigPlacement, LooksAheadThoughTheHeadIsTurned) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("look ~10,1.6,3"));
    ann.game.Do([] {
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        const Ref<SceneObject> place =
            CreateEmpty("Place", {.position = Vector3{0, 0, 4}, .rotation = Quaternion::Euler(0, 30, 0)});
        rig.MovePlayerTo(place->transform);
        // Flat leaves out how far the head nods, so only the heading is compared, to within one
        // degree.
        EXPECT_LT(Angle(rig.centerEyeAnchor->transform.Forward().Flat(), place->transform.Forward()), 1);
    });
}

TEST(RigButtons, AGunIsDrawnFromTheBodyAlsoWithTheMultitoolInHandAndClosesTheMenu) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    for (const AppSettings::GripType grip :
         {AppSettings::GripType::Toggle, AppSettings::GripType::Permanent}) {
        ann.game.Do([&] { AppSettings::instance->gripType = grip; });
        ASSERT_TRUE(ann.Plays("wait 1 \n tap RightLower \n wait 0.3"));
        // Makes sure that the multitool really is in hand; otherwise drawing a gun would prove
        // nothing about it.
        ASSERT_TRUE(ann.Ask([] { return ZelvorPlayerController::instance->HoldsMultitool(); }));
        ASSERT_TRUE(ann.Plays("draw"));
        EXPECT_FALSE(ann.Ask([] { return ZelvorPlayerController::instance->contextualUIOpen; }));
    }
}

TEST(RigWithoutFocus, PausesALonePlayerButEndsNoOtherPause) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    // Sets the focus, lets 0.1 seconds pass and tells whether the game is paused. The condition
    // given to Sees is never true, so it waits its whole time and returns false, which the
    // negation turns into going on to Ask.
    const auto isPausedWith = [&](bool focus) {
        ann.game.Do([&] { input->headset.hasFocus = focus; });
        return !ann.Sees([] { return false; }, 0.1f) &&
               ann.Ask([] { return AppSettings::instance->isPaused; });
    };
    // PauseWithoutFocus acts only for certain stores, and this is one of them.
    ann.game.Do([] { AppSettings::instance->currentStore = AppSettings::Store::Oculus; });
    EXPECT_TRUE(isPausedWith(false));
    EXPECT_FALSE(isPausedWith(true));
    // This pause is set without pausedByFocus, so neither losing the focus nor getting it back may
    // end it.
    ann.game.Do([] { AppSettings::instance->isPaused = true; });
    EXPECT_TRUE(isPausedWith(false));
    EXPECT_TRUE(isPausedWith(true));
}

TEST(RigWithoutHeadset, PausesALonePlayerWhoGoesOnByTheMenuButtonWithTheSameGun) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "Desert");
    const auto hasPaused = [&] { return ann.Ask([] { return GameControllerBase::instance->IsPaused(); }); };
    const auto gun = [&] {
        return ann.Ask([] { return ZelvorPlayerController::instance->RightHand->heldItem; });
    };
    ASSERT_TRUE(
        ann.Plays("until health > 0 \n wait 1 \n press Start \n until state is GameInProgress \n draw"));
    const Ref<VRInteractableItem> drawn = gun();
    ASSERT_TRUE(drawn);
    // Two ways to be without a headset: it is there but shows nothing, or it is gone altogether.
    for (const bool isLost : {false, true}) {
        SCOPED_TRACE(isLost);
        EXPECT_FALSE(hasPaused());
        // Putting it on again doesn't end the pause, so true is expected in both rounds. Only the
        // menu button below goes on.
        for (const bool isWorn : {false, true}) {
            if (isLost)
                ASSERT_TRUE(ann.Plays(isWorn ? "wear headset" : "wear nothing"));
            else
                ann.game.Do([&] { input->headset.isShowing = isWorn; });
            ASSERT_TRUE(ann.Plays("wait 0.5"));
            EXPECT_TRUE(hasPaused());
        }
        // The gun must still lie in the hand, to within two centimetres, after the headset has
        // gone and come back.
        ann.game.Do([&] {
            EXPECT_LT(
                Distance(drawn->GetControllerPosition(drawn->heldBy), drawn->item->transform.Position()),
                0.02f);
        });
        EXPECT_LT(ann.Ask([] {
            const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
            const Vector3 menu = ContextualUIController::instance->transform.Position();
            return Angle(eyes.Forward(), menu - eyes.Position());
        }),
                  15)
            << "the way on is in view, wherever the hands are";
        ASSERT_TRUE(ann.Plays("tap LeftMenu \n wait 0.5"));
        EXPECT_FALSE(hasPaused());
        // Compares the object itself, so a fresh gun of the same kind wouldn't pass.
        EXPECT_EQ(gun(), drawn);
    }
    // Nobody is stopped who has only gone to the screen.
    ASSERT_TRUE(ann.Plays("tap F6 \n wait 0.5"));
    EXPECT_FALSE(hasPaused());
}

}  // namespace
