/*
 * Plays scripted commands and measures what the player's body and camera make of them. Each test
 * sends commands, waits for the pose or view to settle, then asks the game for a distance, a point
 * or a flag. Many checks compare with a value measured earlier in the same test, and later
 * commands build on what earlier ones left behind, so their order matters.
 */
#include <gtest/gtest.h>

#include "engine/animation/Reach.h"
#include "engine/animation/Skeleton.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Camera.h"
#include "game/effects/cameras/CameraFlyByController.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/hands/IKEnabler.h"
#include "game/testing/Yard.h"

namespace {

/// From the wrist of the player's own body to the end of a finger, in metres.
float SpanOf(const std::string& finger, const std::string& side) {
    // The nearer a fingertip comes to the wrist, the more the finger is curled: a smaller span
    // means a tighter hand.
    Skeleton& bones = *Yard::Rig().LocalAvatar->Get<Skeleton>();
    return Distance(bones.Position(bones.Find(finger + side)), bones.Position(bones.Find("Hand" + side)));
}

TEST(HandsAndHead, AHandCurlsWithThePressureAndTakesThePoseOfWhatItHolds) {
    Yard yard;
    const auto span = [&](const std::string& side) {
        return yard.player.Ask([&] { return SpanOf("Middle3", side); });
    };
    ASSERT_TRUE(yard.Plays("hand left -0.3,0,0.3 \n wait 0.3"));
    const float open = span(".L");
    // The right hand starts as open as the left, so spans taken on the left can serve as measures
    // for the right further down.
    EXPECT_NEAR(span(".R"), open, 0.001f);
    ASSERT_TRUE(yard.Plays("hold LeftGrip 0.5 \n wait 0.3"));
    const float half = span(".L");
    ASSERT_TRUE(yard.Plays("hold LeftTrigger 0.5 \n wait 0.3"));
    const float fist = span(".L");
    EXPECT_LT(half, open - 0.02f);
    EXPECT_LT(fist, half - 0.02f);

    ASSERT_TRUE(yard.Plays("reach Torch right \n wait 0.1 \n tap RightGrip \n wait 0.5"));
    // Around the torch the fingers must end between open and fist: over 1 cm shorter than the one,
    // over 2 cm longer than the other.
    EXPECT_LT(span(".R"), open - 0.01f);
    EXPECT_GT(span(".R"), fist + 0.02f);
    ASSERT_TRUE(yard.Plays("tap RightGrip \n wait 0.3"));
    EXPECT_NEAR(span(".R"), open, 0.001f);
}

TEST(HandsAndHead, TheIndexFingerLiesOnTheTriggerOfAGunAndPullsIt) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    // Reads the tip in the gun's own space, so that moving the hand makes no difference. It needs
    // a held item, so call it only after the draw.
    const auto tipOnGun = [&] {
        return ann.Ask([] {
            Skeleton& bones = *Yard::Rig().LocalAvatar->Get<Skeleton>();
            return Yard::Rig().RightHand->heldItem->transform.PointToLocal(
                bones.Position(bones.Find("Index3.R")));
        });
    };
    ASSERT_TRUE(ann.Plays("wait 1 \n draw \n hand right 0.5,-0.1,0.3 -30,70,20 \n wait 0.5"));
    const Vector3 resting = tipOnGun();
    EXPECT_LT(Distance(resting, {0, -0.015f, 0.055f}), 0.025f);
    ASSERT_TRUE(ann.Plays("hold RightTrigger \n wait 0.2"));
    EXPECT_LT(tipOnGun().z, resting.z - 0.007f);
}

TEST(HandsAndHead, OnlyTwoBodiesKeepTheirCostlySolvers) {
    Yard yard;
    std::vector<Ref<Solver>> solvers;
    yard.player.game.Do([&] {
        for (int i = 0; i < 3; i++) {
            const Ref<SceneObject> part = CreateEmpty("Arm", {.parent = Yard::Rig().LocalAvatar});
            part->Add<IKEnabler>()->iKs = {solvers.emplace_back(part->Add<Reach>())};
        }
    });
    // Slots are claimed in a component's first frame, so frames must pass before the count.
    ASSERT_TRUE(yard.Plays("wait 0.1"));
    EXPECT_EQ(std::ranges::count_if(solvers, [](const auto& solver) { return solver->IsEnabled(); }), 2);
}

TEST(HandsAndHead, TheFlyByViewFollowsIsPushedBackByBothGripsAndDrifts) {
    Yard yard;
    const auto view = [&] { return yard.player.Ask([] { return Camera::Main()->transform.Position(); }); };
    const auto showsHead = [&] {
        return yard.player.Ask([] { return Yard::Rig().LocalAvatar->Get<AvatarModel>()->head->IsActive(); });
    };
    yard.Choose([](AppSettings& settings) { settings.flyCamEnabled = true; });
    ASSERT_TRUE(yard.Plays("tap LeftUpper \n wait 0.5"));
    EXPECT_LT(Distance(view(), {0, 4.7f, -8}), 0.1f);
    EXPECT_TRUE(showsHead());

    ASSERT_TRUE(yard.Plays(R"(
        hand left -0.375,0.1,0.3
        hand right 0.375,0.1,0.3
        hold LeftGrip
        tap RightGrip 0.5
        wait 0.3)"));
    // Compared with the view before, this is 4 m further forward and 1 m lower.
    EXPECT_LT(Distance(view(), {0, 3.7f, -4}), 0.2f);

    yard.player.game.Do([] { FindFirst<CameraFlyByController>()->ToggleFollowCharacter(); });
    ASSERT_TRUE(yard.Plays("tap LeftTrigger"));
    // Read after the tap, so that only the drift of the following second counts.
    const Vector3 before = view();
    ASSERT_TRUE(yard.Plays("wait 1"));
    EXPECT_NEAR(view().z - before.z, 4.5f, 0.2f);

    ASSERT_TRUE(yard.Plays("tap LeftUpper \n wait 0.1"));
    EXPECT_LT(Distance(view(), {0, 1.7f, 0}), 0.1f);
    EXPECT_FALSE(showsHead());
}

}  // namespace
