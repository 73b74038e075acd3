/*
 * Tests the spare player components in small scenes, mostly in a `Yard` with a player whose head
 * and hands are moved by short scripts. Components are set up inside the game, a script is played,
 * and the results are then read from the scene. The calibration, the selector, the networked parts
 * and the followers each have a test of their own.
 */
#include <gtest/gtest.h>

#include "engine/animation/TrackedBody.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/panels/Button.h"
#include "engine/physics/SphereCollider.h"
#include "game/multiplayer/replication/PhotonViewLink.h"
#include "game/player/calibration/AvatarCalibration.h"
#include "game/spares/panels/HoverButton.h"
#include "game/spares/players/AlignUIToPlayerController.h"
#include "game/spares/players/AvatarCameraRigSync.h"
#include "game/spares/players/AvatarSelector.h"
#include "game/spares/players/CoreCalibrateIK.h"
#include "game/spares/players/HeadFollower.h"
#include "game/spares/players/PlayerFollower.h"
#include "game/spares/players/RightHandFollower.h"
#include "game/testing/Yard.h"

namespace {

TEST(SparePlayers, ABodyTakesThePlayersSizeWhereASceneAsksForThat) {
    Yard yard;
    yard.player.game.Do([] {
        ZelvorPlayerController& rig = Yard::Rig();
        CoreCalibrationController& tailor = *CreateEmpty("Tailor")->Add<CoreCalibrationController>();
        tailor.ik = rig.LocalAvatar->Get<TrackedBody>();
        tailor.headTracker = rig.centerEyeAnchor;
        tailor.Calibrate();
        rig.RightHand->object.Add<CoreCalibrateIK>();
        // The name has to equal the default `actionName` of `CoreCalibrateIK`, which ignores all
        // other actions. The tap on the right grip below thus measures the player again.
        rig.RightHand->vrInput->VRActions.push_back({VRInput::Keys::GRIP_OCULUS, "CALIBRATEIK"});
        rig.LocalAvatar->Get<AvatarCalibration>()->CheckHeightDifference();
    });
    ASSERT_TRUE(yard.Plays("head 0,1.53,0 \n tap RightGrip"));
    yard.player.game.Do([] {
        const SceneObject& body = *Yard::Rig().LocalAvatar;
        AvatarCalibration& calibration = *body.Get<AvatarCalibration>();
        // The head has come down to 1.53, nine tenths of 1.7, so the body shrinks to 0.9. The
        // difference checked next is 1.7 - 1.53 = 0.17.
        EXPECT_NEAR(body.transform.LocalScale().y, 0.9f, 0.01f);
        EXPECT_NEAR(calibration.CheckHeightDifference(), 0.17f, 0.01f);
        calibration.ResetCalibration();
        EXPECT_EQ(body.transform.LocalScale(), Vector3::One);
    });
}

TEST(SparePlayers, ASelectorStopsAtItsEndsAndPressesWhatItComesTo) {
    Yard().player.game.Do([] {
        AvatarSelector& selector = *CreateEmpty("Selector")->Add<AvatarSelector>();
        std::string pressed;
        // The name is captured by value, since the loop's variable is gone when a button is
        // pressed.
        for (const char* name : {"A", "B"})
            selector.avatars.emplace_back(CreateEmpty(name))->Add<Button>()->Pressed.Listen([&, name] {
                pressed += name;
            });
        // Already at A, so this does nothing. The next call comes to B, the one after it stops at
        // the end, and the last `PrevAvatar` returns to A. Only the two real steps press a button,
        // which gives "BA".
        selector.PrevAvatar();
        selector.NextAvatar();
        selector.NextAvatar();
        EXPECT_FALSE(selector.avatars[0]->IsActive());
        selector.PrevAvatar();
        EXPECT_EQ(pressed, "BA");
    });
}

TEST(SparePlayers, PartsWithViewsOfTheirOwnFollowTheRig) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    const Ref<AvatarCameraRigSync> sync = ann.Ask([] {
        const Ref<AvatarCameraRigSync> made = CreateEmpty("Sync")->Add<AvatarCameraRigSync>();
        // Made through the network, so that each part has a view that belongs to this player.
        // `SetUpTransformFollow` would leave out any other.
        for (Ref<SceneObject>* part : {&made->AvatarHead, &made->LeftHand, &made->RightHand})
            *part = network->Create("SandImpactEffect", {}, {});
        return made;
    });
    ASSERT_TRUE(ann.Plays("hand left -0.5,0.2,0.3"));
    ann.game.Do([&] {
        const SceneObject& hand = *Yard::Rig().leftHandAnchor;
        // No stage is set, so the part has to be where the hand itself is.
        EXPECT_LT(Distance(sync->LeftHand->transform.Position(), hand.transform.Position()), 0.001f);
        // The hand had to be given a link to the view of its part, by which others can refer to
        // it.
        EXPECT_EQ(hand.Get<PhotonViewLink>()->linkedView, sync->LeftHand->Get<NetworkView>());
    });
}

TEST(SparePlayers, FollowersKeepTheirPlacesAndATouchPressesOnce) {
    Yard yard;
    int clicks = 0;
    yard.player.game.Do([&] {
        CreateEmpty("Beside")->Add<PlayerFollower>();
        CreateEmpty("Over the head")->Add<HeadFollower>()->Head = Yard::Rig().centerEyeAnchor;
        CreateEmpty("In hand")->Add<RightHandFollower>()->follow = true;
        CreateEmpty("Sign", {.position = Vector3{3, 9, 0}})->Add<AlignUIToPlayerController>();
        const Ref<SceneObject> bell = CreateEmpty("Bell", {.position = Vector3{0.5f, 1.7f, 0}});
        bell->Add<SphereCollider>();
        bell->transform.SetLocalScale(Vector3::One * 0.3f);
        bell->Add<HoverButton>()->ClickEvent.Listen([&] { ++clicks; });
    });
    // The hand touches the bell, stays for half a second, goes away and touches it again.
    ASSERT_TRUE(
        yard.Plays("reach Bell right \n wait 0.5 \n hand right 0,-0.5,0.2 \n reach Bell right \n wait 0.1"));
    // One click for each touch: staying at the bell must not add more.
    EXPECT_EQ(clicks, 2);
    // The script ends with the right hand at the bell, so what follows that hand has to be there
    // too.
    EXPECT_LT(Distance(yard.PlaceOf("In hand"), yard.PlaceOf("Bell")), 0.05f);

    // The head stands at a height of 1.6 and is turned by 90 degrees about the vertical axis.
    ASSERT_TRUE(yard.Plays("head 0,1.6,0 0,90,0 \n wait 0.1"));
    // After that turn the player's right is along -z, so a metre to the left is at z = 1, at the
    // height of the eyes.
    EXPECT_LT(Distance(yard.PlaceOf("Beside"), {0, 1.6f, 1}), 0.05f);
    // The follower adds 0.4 to the head's 1.6.
    EXPECT_LT(Distance(yard.PlaceOf("Over the head"), {0, 2, 0}), 0.05f);
    // The sign stands at x = 3 and the player at x = 0, so it has to look along -x. That it hangs
    // at a height of 9 must not tilt it, and one degree is allowed.
    EXPECT_LT(yard.player.Ask([] { return Angle(FindByName("Sign")->transform.Forward(), -Vector3::Right); }),
              1);
}

}  // namespace
