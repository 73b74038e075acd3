#include <gtest/gtest.h>

#include "engine/objects/Create.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scenery/Camera.h"
#include "game/effects/cameras/CameraFlyByController.h"
#include "game/player/hands/AlignUIToPlayerController.h"
#include "game/player/hands/HeadFollower.h"
#include "game/player/hands/HoverButton.h"
#include "game/player/hands/PlayerFollower.h"
#include "game/player/hands/RightHandFollower.h"
#include "game/testing/Yard.h"

namespace {

TEST(HandsAndHead, AHandClosesUnderPressureAndOnWhatItHolds) {
    Yard yard;
    ASSERT_TRUE(yard.Plays("hand left -0.3,0,0.3 \n hold LeftGrip 0.3 \n wait 0.1"));
    EXPECT_TRUE(yard.IsShown("LeftHand_HandOpen"));
    ASSERT_TRUE(yard.Plays("hold LeftTrigger 0.3 \n reach Torch right \n tap RightGrip \n wait 0.1"));
    for (const std::string side : {"Left", "Right"}) {
        EXPECT_TRUE(yard.IsShown(side + "Hand_HandClosed"));
        EXPECT_FALSE(yard.IsShown(side + "Hand_HandOpen"));
    }
    ASSERT_TRUE(yard.Plays("tap RightGrip \n wait 0.1"));
    EXPECT_TRUE(yard.IsShown("RightHand_HandOpen"));
}

TEST(HandsAndHead, FollowersKeepTheirPlacesAndATouchPressesOnce) {
    Yard yard;
    int clicks = 0;
    yard.player.game.Do([&] {
        CreateEmpty("Beside")->Add<PlayerFollower>();
        CreateEmpty("Above")->Add<HeadFollower>()->Head = Yard::Rig().centerEyeAnchor;
        CreateEmpty("In hand")->Add<RightHandFollower>()->follow = true;
        CreateEmpty("Sign", {.position = Vector3{3, 9, 0}})->Add<AlignUIToPlayerController>();
        const Ref<SceneObject> bell = CreateEmpty("Bell", {.position = Vector3{0.5f, 1.7f, 0}});
        bell->Add<SphereCollider>();
        bell->transform.SetLocalScale(Vector3::One * 0.3f);
        bell->Add<HoverButton>()->ClickEvent.Listen([&] { ++clicks; });
    });
    ASSERT_TRUE(
        yard.Plays("reach Bell right \n wait 0.5 \n hand right 0,-0.5,0.2 \n reach Bell right \n wait 0.1"));
    EXPECT_EQ(clicks, 2);
    EXPECT_LT(Distance(yard.PlaceOf("In hand"), yard.PlaceOf("Bell")), 0.05f);

    ASSERT_TRUE(yard.Plays("head 0,1.6,0 0,90,0 \n wait 0.1"));
    EXPECT_LT(Distance(yard.PlaceOf("Beside"), {0, 1.6f, 1}), 0.05f);
    EXPECT_LT(Distance(yard.PlaceOf("Above"), {0, 2, 0}), 0.05f);
    EXPECT_LT(yard.player.Ask([] { return Angle(FindByName("Sign")->transform.Forward(), -Vector3::Right); }),
              1);
}

TEST(HandsAndHead, TheFlyByViewFollowsIsPushedBackByBothGripsAndDrifts) {
    Yard yard;
    const auto view = [&] { return yard.player.Ask([] { return Camera::Main()->transform.Position(); }); };
    yard.Choose([](AppSettings& settings) { settings.flyCamEnabled = true; });
    ASSERT_TRUE(yard.Plays("tap LeftUpper \n wait 0.5"));
    EXPECT_LT(Distance(view(), {0, 4.7f, -8}), 0.1f);
    EXPECT_TRUE(yard.IsShown("Head05_Mesh"));

    ASSERT_TRUE(yard.Plays(R"(
        hand left -0.375,0.1,0.3
        hand right 0.375,0.1,0.3
        hold LeftGrip
        tap RightGrip 0.5
        wait 0.3)"));
    EXPECT_LT(Distance(view(), {0, 3.7f, -4}), 0.2f);

    yard.player.game.Do([] { FindFirst<CameraFlyByController>()->ToggleFollowCharacter(); });
    ASSERT_TRUE(yard.Plays("tap LeftTrigger"));
    const Vector3 before = view();
    ASSERT_TRUE(yard.Plays("wait 1"));
    EXPECT_NEAR(view().z - before.z, 4.5f, 0.2f);

    ASSERT_TRUE(yard.Plays("tap LeftUpper \n wait 0.1"));
    EXPECT_LT(Distance(view(), {0, 1.7f, 0}), 0.1f);
    EXPECT_FALSE(yard.IsShown("Head05_Mesh"));
}

}  // namespace
