/*
 * Plays scripted mouse, keyboard and game pad input to a player at a flat screen, and checks what
 * they then hold, see and aim at. Each test builds its own `Yard` or `Story`; `Plays` runs a text
 * of steps, `Ask` and `Sees` read the player's game, and `game.Do` changes it from within. The
 * helpers below read the rig and the input of the game they run in, so they belong inside such
 * calls. Waits in the scripts matter, since hands, view and menus need some frames to follow a
 * key.
 */
#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/interaction/Grabbable.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/flat/KeyHints.h"
#include "game/testing/Overflow.h"
#include "game/testing/Yard.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

// An empty hand gives an empty text, so a comparison that fails reports that instead of following
// a null reference. It is the item's id, not the name of its object.
std::string HeldId() {
    const Ref<VRInteractableItem> item = Yard::Rig().RightHand->heldItem;
    return item ? item->itemId : "";
}

// The hand must hold something, as `heldItem` is followed unchecked. That is why callers first
// wait until `HeldId` says "AK5".
Ref<VRGunHandler> HeldGun() {
    return Yard::Rig().RightHand->heldItem->object.Get<VRGunHandler>();
}

bool IsMouseBound() {
    return input->cursor == Input::Cursor::Bound;
}

// One run goes through out of reach, take, let go, press and throw, in that order, and each grip
// setting gets a fresh yard, so nothing is carried over from the setting before.
TEST(FlatScreen, TheGripKeyTakesCarriesThrowsAndPressesUnderEveryGripSetting) {
    using enum AppSettings::GripType;
    for (const AppSettings::GripType grip : {Toggle, Hold, Permanent}) {
        SCOPED_TRACE(NameOf(grip));
        Yard yard(Story::Gear::Mouse);
        yard.Choose([&](AppSettings& settings) { settings.gripType = grip; });
        ASSERT_TRUE(yard.Plays("look \"Far cube\" \n tap G \n wait 0.2"));
        EXPECT_EQ(yard.Held(), "") << "out of reach";
        EXPECT_FALSE(yard.IsShown("Prompt"));

        // Waiting for the words on the prompt makes sure that the key has its new meaning before
        // it is tapped. The click and the walk afterwards must not make the hand open.
        ASSERT_TRUE(yard.Plays(R"(
            look /Cube
            until shown Take
            tap G
            until shown "Let go"
            tap MouseLeft
            walk 4,0,0
            wait 0.3)"));
        EXPECT_EQ(yard.Held(), "Cube");
        // Let go, the cube lands near the feet. That distance is what tells a drop from the throw
        // at the end.
        ASSERT_TRUE(yard.Plays("tap G \n wait 1"));
        EXPECT_EQ(yard.Held(), "");
        EXPECT_LT(Distance(yard.PlaceOf("Cube"), yard.Feet()), 1.2f);

        // The same key now has two possible meanings: the hand is full, and a switch is looked at.
        // The switch must win, so the lantern lights and the cube stays in the hand.
        ASSERT_TRUE(yard.Plays(R"(
            look /Cube
            tap G
            until shown "Let go"
            walk 0.4,0,-0.8 0.3
            look Switch
            until shown Press
            tap G)"));
        EXPECT_TRUE(yard.IsShown("Lantern"));
        EXPECT_EQ(yard.Held(), "Cube") << "A full hand can press too.";

        // The last walk led to about z -0.8, and a cube that is merely dropped stays within 1.2 of
        // the feet. Beyond z 4 it must have been thrown.
        ASSERT_TRUE(yard.Plays("look 4,2,10 \n wait 0.5 \n tap MouseMiddle \n wait 1"));
        EXPECT_EQ(yard.Held(), "");
        EXPECT_GT(yard.PlaceOf("Cube").z, 4);
    }
}

TEST(FlatScreen, WhatIsCarriedCanStillBeLetGoAfterALookAtAMenu) {
    Story story;
    Story::Player& ann = story.Alone();
    // Goes by the name of the carried object, where `HeldId` would give its item's id. The name
    // ends in "(Clone)" because the object was created from a template.
    const auto held = [&] {
        return ann.Ask([] {
            const Ref<VRInteractableItem> item = Yard::Rig().RightHand->heldItem;
            return item ? item->item->Name() : "";
        });
    };
    ASSERT_TRUE(ann.Sees([] { return HeldId() == "AK5"; }, 3));
    ann.game.Do([] {
        const Transform& rig = Yard::Rig().transform;
        network->Create("PayloadBaseObject", rig.Position() + rig.Forward() + Vector3::Up * 0.5f, {})
            ->Get<Grabbable>()
            ->isGrabbable = true;
    });
    ASSERT_TRUE(ann.Plays("wait 0.5 \n look PayloadBaseObject \n wait 0.1 \n tap G \n wait 0.5"));
    EXPECT_EQ(held(), "PayloadBaseObject(Clone)");
    // The count of 0 comes first, so that the text found later is known to come from this press of
    // the right button and not from the moment of taking.
    EXPECT_TRUE(ann.Plays("expect shown \"can't fly\" is 0 \n tap MouseRight \n until shown \"can't fly\""));
    // Both menus put the multitool into the right hand while they are open, so closing them has to
    // give back the carried object, not the rifle that was held before it.
    for (const char* menu : {"E", "F"}) {
        SCOPED_TRACE(menu);
        const std::string key = std::string("tap ") + menu;
        ASSERT_TRUE(ann.Plays(key + " \n wait 1 \n " + key + " \n wait 1"));
        EXPECT_EQ(held(), "PayloadBaseObject(Clone)");
    }
    ASSERT_TRUE(ann.Plays("tap G \n wait 1"));
    EXPECT_EQ(ann.Ask(HeldId), "AK5");

    // Here the object goes inactive while the menu is open. There is nothing to give back when it
    // closes, and the hand must fall back on the rifle.
    ASSERT_TRUE(ann.Plays("look PayloadBaseObject \n wait 0.1 \n tap G \n wait 0.5 \n tap E \n wait 0.5"));
    ann.game.Do([] { FindByName("PayloadBaseObject(Clone)")->SetActive(false); });
    ASSERT_TRUE(ann.Plays("tap E \n wait 0.5"));
    EXPECT_EQ(ann.Ask(HeldId), "AK5") << "It was delivered meanwhile.";
}

TEST(FlatScreen, WhoHasNoRoomForAFoundWeaponIsToldThatItFalls) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Sees([] { return HeldId() == "AK5"; }, 3));
    // The round with room has to come first: the other one fills the inventory, and nothing
    // empties it again.
    for (const bool hasRoom : {true, false}) {
        ann.game.Do([&] {
            ZelvorPlayerController& rig = Yard::Rig();
            // Stores rifles until no slot is free. It ends only because each stored rifle takes up
            // an empty slot; with `hasRoom` it is skipped altogether.
            while (!hasRoom && rig.inventoryController->GetEmptySlot())
                rig.inventoryController->TryStoreItem(
                    network->Create("AK6_AssaultRifle", {0, 1, 1}, {})->GetBelow<VRInteractableItem>());
            const Transform& eyes = rig.centerEyeAnchor->transform;
            network->Create("GravityGun", eyes.Position() + eyes.Forward(), {})->SetName("Found");
        });
        ASSERT_TRUE(ann.Plays("look Found \n until shown Take \n tap G \n wait 0.5"));
        EXPECT_EQ(ann.Ask(HeldId), "Gravity");
        // Drawing the rifle puts the found weapon away, and that is the moment when it needs a
        // slot. The text must be absent before, or the check below would prove nothing.
        ASSERT_TRUE(ann.Plays("expect shown \"weapon dropped\" is 0 \n tap Digit4 \n wait 0.5"));
        EXPECT_EQ(ann.Ask(HeldId), "AK5");
        EXPECT_EQ(ann.Ask([] { return Senses::Reads("weapon dropped"); }), !hasRoom);
        // The next round creates another "Found". Without a new name for this one, looking and
        // finding by name could hit the wrong weapon.
        ann.game.Do([] { FindByName("Found")->SetName("Known"); });
    }
}

TEST(FlatScreen, OnlyWhoLetsGoOfTheArcIsToldWhyItLeadsNowhere) {
    // A new story for each way of ending the arc, so that a text still showing from one cannot
    // count for the next.
    for (const std::string way : {"release MouseRight", "tap E", "tap F", "tap Escape"}) {
        Story story;
        Story::Player& ann = story.Alone();
        ASSERT_TRUE(ann.Sees([] { return HeldId() == "AK5"; }, 3));
        EXPECT_TRUE(ann.Plays("hold MouseRight \n wait 0.2 \n " + way + " \n wait 0.3"));
        EXPECT_EQ(ann.Ask([] { return Senses::Reads("Aim higher"); }), way == "release MouseRight") << way;
    }
}

TEST(FlatScreen, AGamePadPointsAheadInTheHandMenuAndItsButtonDoesNotJumpThere) {
    Story story;
    Story::Player& ann = story.Alone();
    // Degrees between the gaze and the ray that the controller aims with: near 0 when it points
    // straight ahead, large when it goes through a mouse cursor away from the middle.
    const auto points = [&] {
        return ann.Ask(
            [] { return Angle(Senses::Eyes().Forward(), (*FPSController::active)->AimRay().direction); });
    };
    ASSERT_TRUE(ann.Sees([] { return HeldId() == "AK5"; }, 3));
    ASSERT_TRUE(ann.Plays("tap E \n wait 0.5"));
    EXPECT_GT(points(), 10) << "at the mouse";
    // The first tap closes the menu that the keyboard opened. Opened again from the pad, the same
    // menu must take its ray from the gaze and no longer from the mouse.
    ASSERT_TRUE(ann.Plays("tap E \n wait 0.5 \n tap LeftUpper \n wait 0.5"));
    EXPECT_EQ(ann.Ask(HeldId), "Multi");
    EXPECT_LT(points(), 1);
    const float ground = ann.Ask([] { return Yard::Rig().transform.Position().y; });
    ASSERT_TRUE(ann.Plays("hold RightLower \n wait 0.2"));
    EXPECT_NEAR(ann.Ask([] { return Yard::Rig().transform.Position().y; }), ground, 0.05f);
    // The button is released before the menu closes, so that the hold afterwards is a new press.
    // The same 0.2 seconds that left the player on the ground in the menu must now lift them by
    // more than 0.5.
    ASSERT_TRUE(ann.Plays("release RightLower \n tap LeftUpper \n wait 0.5 \n hold RightLower \n wait 0.2"));
    EXPECT_GT(ann.Ask([] { return Yard::Rig().transform.Position().y; }), ground + 0.5f);
}

TEST(FlatScreen, LookingUpNeitherSlowsNorLiftsAndAHeldJumpRepeats) {
    Yard yard(Story::Gear::Mouse);
    // The target is so steep that only about 0.17 of the gaze is level. If running followed the
    // gaze, half a second at 11.5 a second would cover about 1 metre over the ground instead of
    // 5.75.
    ASSERT_TRUE(yard.Plays("look -10,60,-1 \n hold LeftShift \n tap W 0.5 \n release LeftShift"));
    EXPECT_NEAR(yard.Feet().Length(), 11.5f / 2, 0.4f);
    EXPECT_NEAR(yard.Feet().y, 0, 0.05f);

    ASSERT_TRUE(yard.Plays("hold Space \n wait 0.4"));
    EXPECT_NEAR(yard.Feet().y, 1.6f, 0.2f);
    // By now 1.25 seconds have passed since the press and the first jump is over. To be this high
    // again takes a second jump, made by the held key alone.
    ASSERT_TRUE(yard.Plays("wait 0.85"));
    EXPECT_GT(yard.Feet().y, 1.2f);
}

TEST(FlatScreen, TheEyesGlideUpAStep) {
    constexpr float Height = 0.35f;
    Yard yard(Story::Gear::Mouse);
    ASSERT_TRUE(yard.Plays("look -10,1.7,-1"));
    // The eye height is read on level ground, before the walk. The box is 4 wide around x -4, so
    // its edge stands at x -2 across the player's way, and its top is at `Height`.
    const float eyeHeight = yard.player.Ask([] {
        const Ref<SceneObject> step = CreateEmpty("Step", {.position = Vector3{-4, Height / 2, 0}});
        step->Add<BoxCollider>()->SetSize({4, Height, 8});
        return Yard::Rig().centerEyeAnchor->transform.Position().y;
    });
    ASSERT_TRUE(yard.Plays("hold W"));
    float last = eyeHeight, steepest = 0;
    // Returns false on purpose: `Sees` then goes on asking until its time is up, and the largest
    // rise between two looks is gathered. Afterwards `last` holds the final height of the eyes.
    const auto watch = [&] {
        const float eyes = Yard::Rig().centerEyeAnchor->transform.Position().y;
        steepest = std::max(steepest, eyes - std::exchange(last, eyes));
        return false;
    };
    EXPECT_FALSE(yard.player.Sees(watch, 0.6f));
    EXPECT_NEAR(yard.Feet().y, Height, 0.02f);
    EXPECT_NEAR(last, eyeHeight + Height, 0.02f);
    // Eyes that snapped up with the feet would rise 0.35 between two looks. A glide spreads that,
    // so no single rise may reach half of it, 0.175.
    EXPECT_LT(steepest, Height / 2);
}

TEST(FlatScreen, TheStairsOfAPolarStationLeadToItsPorch) {
    constexpr float Porch = 2.75f;
    Yard yard(Story::Gear::Mouse);
    ASSERT_TRUE(yard.Plays("look -20,1.7,0"));
    yard.player.game.Do([] {
        Create(*Template("Polar station"),
               {.position = Vector3{-8, 0, 7.3f}, .rotation = Quaternion::Euler(0, 180, 0)});
    });
    // Four seconds are more than the climb takes. Getting stuck on the stairs would leave the feet
    // too low, and so would running off the far side.
    ASSERT_TRUE(yard.Plays("hold W \n wait 4"));
    EXPECT_NEAR(yard.Feet().y, Porch, 0.05f) << "and its railing holds who runs on";
}

TEST(FlatScreen, MouseLookReturnsWhenTheMouseLeavesAPanelOfTheRig) {
    Yard yard(Story::Gear::Mouse);
    yard.player.game.Do([] {
        // The panel hangs on the rig, so it goes wherever the player does and turning away would
        // not get rid of it. Only the mouse can leave it.
        const Ref<SceneObject> panel = Create(*Template("Hand panel"), {.parent = Yard::Rig().object});
        panel->transform.SetLocalPlace({0, 1.7f, 0.4f}, {}, panel->transform.LocalScale());
    });
    ASSERT_TRUE(yard.Plays("wait 0.1 \n aim 0,1.7,0.4"));
    EXPECT_FALSE(yard.player.Ask(IsMouseBound));
    // Puts the cursor into a corner directly, without a movement of the mouse, so that leaving the
    // panel is the only thing that can bind it again.
    yard.player.game.Do([] { input->mouse.place = {5, 5}; });
    EXPECT_TRUE(yard.player.Sees(IsMouseBound, 1));
}

TEST(FlatScreen, AMatchBeginsWithAGunWhoseBarrelPointsAtWhatTheCrosshairCovers) {
    Story story;
    Story::Player& ann = story.Alone();
    // `HeldId` and `HeldGun` read the right hand. With the setting at left, this also shows that
    // at a flat screen the gun is there regardless of it.
    ann.game.Do([] { AppSettings::instance->mainHand = AppSettings::MainHand::Left; });
    ASSERT_TRUE(ann.Sees([] { return HeldId() == "AK5"; }, 3));
    // Over the panel with the start, it is lowered.
    ann.game.Do([] { GameControllerBase::instance->StartGameBase(); });
    // Near, to the side, far behind and steeply up. The wait lets the aim settle: `FlatHands`
    // eases its distance at a rate of 20 a second, which leaves e^-10 of the error after half a
    // second.
    for (const char* point : {"~0,0,2.5", "~-4,0,12", "~30,0,-40", "~1,60,6"}) {
        SCOPED_TRACE(point);
        ASSERT_TRUE(ann.Plays(std::string("look ") + point + "\n wait 0.5"));
        ann.game.Do([] {
            const Transform& eyes = Yard::Rig().centerEyeAnchor->transform;
            const std::optional<Hit> hit =
                physics->Ray(eyes.Position(), eyes.Forward(), 300, LayersForRays, Triggers::Skip);
            // With nothing hit, a point 300 ahead stands in, the same limit that `FlatHands` has
            // for its own aim.
            const Vector3 covered = hit ? hit->point : eyes.PointToWorld({0, 0, 300});
            // Measured from the muzzle, since the gun is held beside the line of sight. A barrel
            // merely parallel to the gaze, a quarter of a metre off, would miss a point 2.5 away
            // by more than 5 degrees.
            EXPECT_LT(Angle(HeldGun()->Barrel(), covered - HeldGun()->Muzzle()), 0.5f);
        });
    }
}

TEST(FlatScreen, AGunIsSeenBeforeAWallThatItSticksInAndARocketStaysOnThisSide) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Sees([] { return HeldId() == "AK5"; }, 3));
    ann.game.Do([] { GameControllerBase::instance->StartGameBase(); });
    ASSERT_TRUE(ann.Plays("look ~0,0,10 \n wait 0.5"));
    constexpr float ToWall = 0.5f;
    const auto nearness = [&] {
        return ann.Ask([] { return FindFirst<FPSController>()->playerCamera->heldNearness; });
    };
    EXPECT_EQ(nearness(), 1);
    ann.game.Do([] {
        const Transform& eyes = Yard::Rig().centerEyeAnchor->transform;
        // The box is 0.1 thick, so with its middle 0.05 further off, the near face stands exactly
        // `ToWall` before the eyes.
        const Ref<SceneObject> wall = CreateEmpty(
            "Wall", {.position = eyes.PointToWorld({0, 0, ToWall + 0.05f}), .rotation = eyes.Rotation()});
        wall->Add<BoxCollider>()->SetSize({3, 3, 0.1f});
    });
    ASSERT_TRUE(ann.Plays("wait 0.1"));
    ann.game.Do([&] {
        const Transform& eyes = Yard::Rig().centerEyeAnchor->transform;
        const auto ahead = [&](Vector3 place) { return eyes.PointToLocal(place).z; };
        // The muzzle really is beyond the face of the wall, but is drawn on this side of it. At a
        // nearness of 0.25, for example, a muzzle 0.8 ahead is seen as if at 0.2.
        EXPECT_GT(ahead(HeldGun()->Muzzle()), ToWall);
        EXPECT_LT(ahead(HeldGun()->Muzzle()) * FindFirst<FPSController>()->playerCamera->heldNearness,
                  ToWall);
        // What is fired must not start from the muzzle, which is past the face already, or it
        // would miss the wall that the player sees before them.
        const ShotRay launch = HeldGun()->Launch();
        EXPECT_LT(ahead(launch.origin), ToWall);
        EXPECT_EQ(launch.Cast()->object, FindByName("Wall"));
    });
    ann.game.Do([] { FindByName("Wall")->Destroy(); });
    ASSERT_TRUE(ann.Plays("wait 0.1"));
    EXPECT_EQ(nearness(), 1);
}

TEST(FlatScreen, KeysChooseReloadAndChangeTheViewAndTheGunComesBack) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Sees([] { return HeldId() == "AK5"; }, 3));
    // Each row goes on from where the last one ended, so their order matters. `isAiming` says
    // whether the mouse turns the view afterwards. A slot key closes the hand menu and draws, but
    // from above it is an order and leaves the multitool in hand.
    const struct {
        const char *keys, *held;
        bool isAiming;
    } steps[] = {
        {"tap Digit1", "Multi", true},
        {"tap Digit2", "Multi", true},  // an empty slot
        {"tap Digit5", "AK2", true},
        {"tap E", "Multi", false},
        {"tap E", "AK2", true},
        {"tap E \n tap Digit4", "AK5", true},
        {"tap F", "Multi", false},
        {"tap Digit5", "Multi", false},
        {"tap F", "AK5", true},
        {"tap F \n tap F", "AK5", true},
        {"tap F \n tap Escape", "AK5", true},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.keys);
        ASSERT_TRUE(ann.Plays(std::string(step.keys) + "\n wait 1"));
        EXPECT_EQ(ann.Ask(HeldId), step.held);
        EXPECT_EQ(ann.Ask(IsMouseBound), step.isAiming);
        ann.game.Do([] {
            const std::vector<Ref<Camera>> cameras = Camera::AllFor(Camera::Output::Window);
            // An `ASSERT` leaves just this lambda, and here it guards the index below. There must
            // be one camera for the window in either view, and it is above 15 exactly when the
            // controller says it looks from above.
            ASSERT_EQ(cameras.size(), 1u);
            EXPECT_EQ(cameras[0]->transform.Position().y > 15, (*FPSController::active)->IsFromAbove());
        });
    }

    const auto bullets = [&] { return ann.Ask([] { return HeldGun()->BulletsLeft(); }); };
    const int full = bullets();
    ASSERT_TRUE(ann.Plays("look ~0,30,30 \n tap MouseLeft 0.4 \n wait 0.3"));
    EXPECT_LT(bullets(), full);
    // At least as many as before the shots: the test leaves open whether a reload may give more.
    ASSERT_TRUE(ann.Plays("tap R \n wait 1.2"));
    EXPECT_GE(bullets(), full);

    ann.game.Do([] { AppSettings::instance->pushToTalk = true; });
    const auto showsMic = [] { return Yard::Rig().HUD->micImage->IsActive(); };
    ASSERT_TRUE(ann.Plays("hold Z \n wait 0.1"));
    EXPECT_TRUE(ann.Ask(showsMic));
    ASSERT_TRUE(ann.Plays("release Z \n wait 0.1"));
    EXPECT_FALSE(ann.Ask(showsMic));
    // Both edges of the key fall into one frame. `FlatKeys::Talk` then sees a key that went down
    // but is not held, and must end muted.
    ASSERT_TRUE(ann.Plays("hold Z \n release Z \n wait 0.1"));
    EXPECT_FALSE(ann.Ask(showsMic)) << "after a tap within a frame";
    EXPECT_TRUE(ann.Plays("tap F8 \n expect count Crosshair is 0 \n tap F8 \n expect count Crosshair is 1"));
    // No second F8 follows, yet the crosshair is counted again further down: a visit to the view
    // from above brings hidden displays back.
    EXPECT_TRUE(
        ann.Plays("tap F8 \n tap F \n wait 1 \n expect count \"Strategy view\" is 1 \n tap F \n wait 1"));
    ann.game.Do([] { LoadingCompositorManager::instance->ShowLoadingScreen(); });
    EXPECT_TRUE(ann.Plays("wait 0.1 \n expect count Crosshair is 0"));
    ann.game.Do([] { LoadingCompositorManager::instance->HideLoadingScreen(); });
    EXPECT_TRUE(ann.Plays("wait 1 \n expect count Crosshair is 1"));

    // Hiding the displays keeps the player on the ground, and is no way round a level's ban on flying.
    const auto fliesAfter = [&](const char* keys) {
        EXPECT_TRUE(ann.Plays(std::string(keys) + "\n tap MouseRight 0.9 \n wait 0.1"));
        return ann.Ask([] { return Yard::Rig().isJumping; });
    };
    EXPECT_FALSE(fliesAfter("look ~0,14,10 \n tap F8"));
    ann.game.Do([] { Yard::Rig().jetPackDisabled = true; });
    EXPECT_FALSE(fliesAfter("tap F8"));
    ann.game.Do([] { Yard::Rig().jetPackDisabled = false; });
    EXPECT_TRUE(fliesAfter(""));
}

TEST(FlatScreen, TheKeysOfTheMomentAreShownAndEscapeEndsAPause) {
    using enum Input::Cursor;
    Story story;
    Story::Player& ann = story.Alone();
    // Again each row starts from the state that the last one left. `list` is the end of the path
    // of the one list of keys that should be active, and "none" matches no path, so all five must
    // be off.
    const struct {
        const char *keys, *list, *held;
        Input::Cursor cursor;
    } steps[] = {
        {"wait 4", "Fighting", "AK5", Bound},
        {"press Start", "Fighting", "AK5", Bound},
        {"tap E", "none", "Multi", InWindow},
        {"press \"Turret card\"", "Placing", "Multi", Bound},
        {"tap Escape", "Fighting", "AK5", Bound},
        {"tap F", "Overseeing", "Multi", InWindow},
        {"click CombatDroid", "Ordering", "Multi", InWindow},
        // To the window's own buttons.
        {"tap F \n wait 1 \n tap Escape", "All keys", "Multi", Free},
        {"tap Escape", "Fighting", "AK5", Bound},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.keys);
        ASSERT_TRUE(ann.Plays(std::string(step.keys) + "\n wait 1"));
        EXPECT_EQ(ann.Ask(HeldId), step.held);
        EXPECT_EQ(ann.Ask([] { return input->cursor; }), step.cursor);
        ann.game.Do([&] {
            const KeyHints& hints = *FindFirst<KeyHints>();
            for (const auto& list :
                 {hints.all, hints.fighting, hints.placing, hints.fromAbove, hints.ordering})
                EXPECT_EQ(list->IsActive(), list->Path().ends_with(step.list)) << list->Path();
            // Hints are checked for texts that don't fit in each language. Counting down leaves
            // language 0 set for the next row.
            for (int language = 10; language >= 0; --language) {
                LocalizationManager::instance->SetLanguage(language);
                EXPECT_EQ(Overflowing(hints.object), std::vector<std::string>()) << language;
            }
        });
    }
    // The last rows opened the menu with a pause and closed it again. Time must run at its full
    // rate afterwards, or the match would go on in slow motion or stand still.
    EXPECT_EQ(ann.Ask([] { return Game::Current()->clock.scale; }), 1);
    EXPECT_TRUE(ann.Ask(IsMouseBound));
}

TEST(FlatScreen, TheFallenSeeWhoHasKilledThem) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Plays("press Start \n wait 1 \n look ~0,0,0.5"));
    Vector3 killer;
    ann.game.Do([&] {
        // Eight metres straight behind the back, where the player cannot see it. The view must
        // have turned to get within 15 degrees of it.
        killer = Yard::Rig().transform.Position() - Yard::Rig().transform.Forward() * 8;
        const Ref<SceneObject> alien = network->Create("ArthromahreBoss", killer, Quaternion());
        Yard::Rig().myCharacter->TakeDamage(1000, DamageType::KillVolume, 0, alien, alien);
    });
    ASSERT_TRUE(ann.Plays("until health <= 0 \n wait 1.6"));
    ann.game.Do([&] {
        const Transform& eyes = Yard::Rig().centerEyeAnchor->transform;
        EXPECT_LT(Angle(eyes.Forward(), killer - eyes.Position()), 15);
    });
}

TEST(FlatScreen, ALobbyIsNeverSeenFromAbove) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays(Story::IntoOwnLobby + "\n wait 1 \n tap F \n wait 0.5"));
    EXPECT_FALSE(ann.Ask([] { return (*FPSController::active)->IsFromAbove(); }));
}

TEST(FlatScreen, NothingOpensOverTheEndBoard) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Plays("press Start \n wait 1"));
    ann.game.Do([] { GameControllerBase::instance->SetGameEnded(false); });
    // `FlatKeys` turns keys away only while the match has ended and a panel is in front, so the
    // board has to be up before they are tapped.
    ASSERT_TRUE(ann.Plays("until shown Defeated"));
    for (const std::string key : {"E", "F", "Escape"}) {
        ASSERT_TRUE(ann.Plays("tap " + key + "\n wait 0.5"));
        EXPECT_FALSE(ann.Ask([] { return Yard::Rig().contextualUIOpen; })) << key;
    }
}

TEST(FlatScreen, WhoHasNoLifeLeftHasAFreeViewOfTheirTeam) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "Icefield");
    ann.game.Do([] {
        AppSettings::instance->PrepareSoloMatch("Icefield");
        ChooseMode(GameType::CaptureTheFlag);
    });
    ASSERT_TRUE(ann.Plays("until health > 0 \n wait 4 \n press Start \n until state is GameInProgress"));
    ann.game.Do([] {
        GameControllerBase& hub = *GameControllerBase::instance;
        // One below the limit, so the single death that follows uses up the last life.
        hub.currentRespawnNumber = hub.respawnLimit - 1;
        ZelvorCharacter& me = *Yard::Rig().myCharacter;
        me.TakeDamage(1000, DamageType::KillVolume, 0, me.object, me.object);
    });
    ASSERT_TRUE(ann.Plays("wait 6"));
    const auto score = [] { return Yard::Rig().HUD->HUDScoreboardPanel->IsActive(); };
    EXPECT_TRUE(ann.Ask(score));
    // The scoreboard shows after the death and has to go by itself. The walk proves that one can
    // move about without a body, and the state that the match goes on without this player.
    ASSERT_TRUE(ann.Plays("wait 6 \n walk ~0,0,6 2 \n expect state is GameInProgress"));
    EXPECT_FALSE(ann.Ask(score));
    EXPECT_TRUE(ann.Ask([] { return FindFirst<KeyHints>()->watching->IsActive(); }));
}

}  // namespace
