/*
 * Tests how a player's body looks, first to the player alone in a `Yard` and then, in a `Story`,
 * to others who join the host's room. Scripts given to `Plays` move one player, and `Ask`, `Do`
 * and `Sees` run code in the game of the player they are called on. The helpers below read the
 * game they run in, so in Bob's they give Bob's view of Ann's body. That is why nearly all
 * measuring is done inside such a call, while plain numbers and positions are carried out of it
 * and compared.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/animation/TrackedBody.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/ragdolls/Ragdoll.h"
#include "engine/scenery/Model.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/tables/AvatarsConfiguration.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/AvatarSkinController.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/player/calibration/AvatarCalibration.h"
#include "game/player/calibration/PlayerAutoCalibrate.h"
#include "game/player/hands/HandPoseController.h"
#include "game/testing/Yard.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/carrying/WeaponNetManager.h"

namespace {

SceneObject& OwnBody() {
    return *Yard::Rig().LocalAvatar;
}

/// The body of who has opened the room, as this game has it.
SceneObject& HostsBody() {
    // The host is told by owner number 1, so the same call finds the same player from whichever
    // game it runs in. Without such a character it throws, rather than handing out a reference to
    // nothing.
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        if (character->ownerId == 1)
            return *character->object.Get<VisualStatus>()->avatar;
    throw std::runtime_error("The host has no character here.");
}

// The bone is found by its name, and its place is in the world, so it can be compared with
// controllers and the ground.
Vector3 JointOf(const SceneObject& body, const std::string& bone) {
    Skeleton& bones = *body.Get<Skeleton>();
    return bones.Position(bones.Find(bone));
}

/// How far the hand is twisted against its forearm, in degrees.
float WristTwist(const std::string& side) {
    Skeleton& bones = *OwnBody().Get<Skeleton>();
    const int number = bones.Find("Hand" + side);
    const BonePlace& rest = bones.Model().bones[std::size_t(number)].rest;
    // What has been added to the rest pose, so a hand at rest counts as not twisted, however its
    // bone was modelled.
    const Quaternion turn = bones.Local(number).rotation * rest.rotation.Inverse();
    // The hand's rest position points along the forearm, so the dot product keeps the turn about
    // that axis and drops any bend of the wrist. It is the sine of half the angle and `w` the
    // cosine: a pure twist of 40 degrees gives 0.342 / 0.940, whose arctangent is 20, doubled to
    // 40. `abs` makes the direction of the twist irrelevant.
    return 2 *
           std::atan(std::abs(Dot(Vector3{turn.x, turn.y, turn.z}, rest.position.Normalized()) / turn.w)) *
           ToDegrees;
}

void ExpectHandsOnControllersAndFeetOnTheGround() {
    for (const bool isLeft : {true, false}) {
        const std::string side = isLeft ? ".L" : ".R";
        const Transform& hand = (isLeft ? Yard::Rig().LeftHand : Yard::Rig().RightHand)->transform;
        // The controller isn't where the wrist is: the open pose tells the offset between them,
        // and the sign chooses the side.
        const Vector3 wrist = hand.PointToWorld(NamedHandPose::Open().wrist.Position(isLeft ? -1 : 1));
        EXPECT_LT(Distance(JointOf(OwnBody(), "Hand" + side), wrist), 0.01f) << side;
        EXPECT_LT(WristTwist(side), 40) << side;
        // The joint is the ankle, which stands about 0.1 above the sole. The plain `y` will do, as
        // the player has been put at height 0.
        EXPECT_NEAR(JointOf(OwnBody(), "Foot" + side).y, 0.1f, 0.03f) << side;
    }
}

TEST(Body, EveryAvatarStandsCrouchesReachesAndRunsAroundItsPlayer) {
    Yard yard;
    // It would take a crouch for sitting down.
    yard.player.game.Do([] { FindFirst<PlayerAutoCalibrate>()->SetEnabled(false); });
    // The lambda returns a copy of the list, so the loop holds nothing inside the running game. An
    // avatar added to the configuration is tested without a change here.
    for (const auto& avatar : yard.player.Ask([] { return AppSettings::instance->avatarsConfig.avatars; })) {
        SCOPED_TRACE(avatar.name);
        yard.player.game.Do([&] {
            Yard::Rig().AvatarSetup(avatar.name);
            // The run that ends each round carries the player away, so the next avatar is brought
            // back to the same spot.
            Yard::Rig().MovePlayerToPosition({-5, 0, -9});
            const AvatarSkinController& skins = *OwnBody().Get<AvatarSkinController>();
            // The prizes of the galaxy are worn as they were won.
            const std::size_t looks = avatar.specialUnlock == "Galaxy Reward" ? 1 : 2;
            // There is one body skin for each look, but there may be more heads than looks.
            EXPECT_EQ(skins.bodySkins.size(), looks);
            EXPECT_GE(skins.avatarHeads.size(), looks);
            // The player looks out of this head, so it must be off in their own game.
            EXPECT_FALSE(skins.head->object.IsActive());
            EXPECT_FALSE(OwnBody().Get<AvatarModel>()->arms->name.IsNone());
        });
        // A crouch with the head at 1.05, a reach to the side and upwards, and a hand held far
        // down. The wait after each lets the body arrive before it is measured.
        for (const char* stance :
             {"head 0,1.05,0.1 20,0,0 \n hand left -0.25,-0.3,0.4 \n hand right 0.25,-0.3,0.4 0,0,90",
              "head 0,1.7,0 \n hand left -0.95,-0.2,0 0,-90,-90 \n hand right 0.3,0.35,0.4 -50,0,0",
              "hand left -0.3,-0.85,0 75,0,0 \n hand right 0.15,-0.2,0.4 0,0,-90"}) {
            SCOPED_TRACE(stance);
            ASSERT_TRUE(yard.Plays(std::string(stance) + "\n wait 0.8"));
            yard.player.game.Do(ExpectHandsOnControllersAndFeetOnTheGround);
        }

        ASSERT_TRUE(yard.Plays("stick left 0.5 0.5 \n wait 0.5"));
        // One frame could catch the foot anywhere in its stride, so the extremes of 45 frames are
        // taken. The start values are the wrong way round on purpose: the first foot height
        // between 0 and 1 replaces both.
        float lowest = 1, highest = 0;
        for (int frame = 0; frame < 45; frame++) {
            yard.player.game.Step();
            const float foot = yard.player.Ask([] { return JointOf(OwnBody(), "Foot.L").y; });
            lowest = std::min(lowest, foot), highest = std::max(highest, foot);
        }
        EXPECT_NEAR(lowest, 0.11f, 0.04f);
        EXPECT_GT(highest, 0.25f);
        // Otherwise the next avatar would be measured while it still runs.
        ASSERT_TRUE(yard.Plays("stick left 0 0"));
    }
}

TEST(Body, IsNotSeenFromWithin) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    ASSERT_TRUE(ann.Plays("draw"));
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(bob.Plays("wait 0.5"));
    const auto partsSeen = [] {
        // Counted from the parent of the body, so that what hangs beside the body, such as the
        // gun, is included.
        return std::ranges::count_if(HostsBody().Parent()->GetAllBelow<Drawn>(), &Drawn::IsEnabled);
    };
    const auto before = bob.Ask(partsSeen);
    EXPECT_GT(before, 4) << "a body, a head and a gun";
    const Vector3 place = ann.Ask([] { return Yard::Rig().transform.Position(); });
    const auto stands = [&](float metres) {
        // Bob's rig is moved and Ann stays. At 0.2 metres he is inside her body and must see none
        // of it; at 1 metre the same number of parts must be back as before.
        bob.game.Do([&] { Yard::Rig().transform.SetPosition(place + Vector3::Right * metres); });
    };
    stands(0.2f);
    EXPECT_TRUE(bob.Sees([&] { return partsSeen() == 0; }, 1));
    stands(1);
    EXPECT_TRUE(bob.Sees([&] { return partsSeen() == before; }, 1));
}

TEST(Body, OthersSeeAHandLoadTheGunOfWhoPlaysByMouse) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    ASSERT_TRUE(ann.Plays("wait 1 \n draw"));
    Story::Player& bob = story.Join("Bob", "Ann");
    // The shot brings the gun up for 2.5 seconds, as `CarryingHands` has it. The wait and both
    // checks below fit into that, so the hands don't part because the gun is lowered.
    ASSERT_TRUE(ann.Plays("tap MouseLeft 0.3 \n wait 0.3"));
    const auto betweenHands = [] {
        return Distance(JointOf(HostsBody(), "Hand.L"), JointOf(HostsBody(), "Hand.R"));
    };
    const float aiming = bob.Ask(betweenHands);
    ASSERT_TRUE(ann.Plays("tap R"));
    // The hand's way to the belt and back is half a sine wave of 0.7 seconds, farthest at 0.35. So
    // it must be seen away first and then back.
    EXPECT_TRUE(bob.Sees([&] { return betweenHands() > aiming + 0.2f; }, 0.6f)) << "it reaches for its belt";
    EXPECT_TRUE(bob.Sees([&] { return betweenHands() < aiming + 0.02f; }, 0.8f)) << "it is back at the gun";
}

TEST(Body, LiesWithItsGunUntilItIsUpAgain) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    // Keeps her from coming back by herself while the fallen body is looked at; she is revived by
    // hand below.
    ann.game.Do([] { AppSettings::instance->playerRespawnDelay = 30; });
    ASSERT_TRUE(ann.Plays("wait 1 \n draw"));
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(bob.Plays("wait 1"));
    const auto gun = [] {
        // In Bob's game, a weapon that a character carries and that isn't his own is Ann's. The
        // result is none while she has no weapon, which `isSeen` checks and `height` doesn't.
        for (const Ref<WeaponNetManager>& weapon : FindAll<WeaponNetManager>())
            if (weapon->object.GetAbove<ZelvorCharacter>() && !weapon->IsMine())
                return weapon;
        return Ref<WeaponNetManager>();
    };
    const auto isSeen = [&] { return gun() && gun()->item->object.IsActive(); };
    const auto height = [&] {
        const Vector3 place = gun()->transform.Position();
        // Measured from the ground below the gun, not from the world's zero, so the height of the
        // floor doesn't matter.
        return place.y - HostsBody().Get<TrackedBody>()->ground->Below(place, 3).value().point.y;
    };
    ASSERT_TRUE(bob.Ask(isSeen));
    ASSERT_GT(bob.Ask(height), 0.8f);
    ann.game.Do([] {
        ZelvorCharacter& me = *Yard::Rig().myCharacter;
        me.TakeDamage(10000, DamageType::KillVolume, 0, me.object, me.object);
    });
    ASSERT_TRUE(ann.Plays("wait 2"));
    EXPECT_TRUE(bob.Ask(isSeen));
    EXPECT_LT(bob.Ask(height), 0.1f);
    // The gun's sideways axis must point nearly straight up or down; 0.95 allows some 18 degrees.
    // Either side will do, hence `abs`.
    EXPECT_GT(bob.Ask([&] { return std::abs((gun()->transform.Rotation() * Vector3::Right).y); }), 0.95f)
        << "on its side";
    bob.game.Do([&] { EXPECT_FALSE(gun()->item->CanInteract()); });

    ann.game.Do([] { Yard::Rig().myCharacter->ReviveActor(); });
    // The gun must first be gone: this tells a newly drawn one from the one that lay on the
    // ground.
    EXPECT_TRUE(bob.Sees([&] { return !isSeen(); }, 0.5f)) << "it is drawn anew";
    // `isSeen` has to come first, since `height` needs a gun.
    EXPECT_TRUE(bob.Sees([&] { return isSeen() && height() > 0.8f; }, 2));
}

TEST(Body, StandsAtEaseAndReelsWhenItIsHit) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(ann.Plays("look 0,1.7,40 \n wait 1"));
    // Turned into the body's own directions, so `z` is forwards whichever way it faces.
    const auto ahead = [](const char* bone, const char* other) {
        return HostsBody().Get<TrackedBody>()->Facing().Inverse() *
               (JointOf(HostsBody(), bone) - JointOf(HostsBody(), other));
    };
    EXPECT_GT(bob.Ask([&] { return ahead("Foot.L", "Foot.R").z; }), 0.1f);
    const float upright = bob.Ask([&] { return ahead("Head", "Hips").z; });
    ann.game.Do([] {
        ZelvorCharacter& me = *Yard::Rig().myCharacter;
        me.TakeDamage(10, DamageType::KillVolume, 0, me.object, me.object);
    });
    // Compared with its own upright stance, since the head needn't be exactly above the hips.
    const auto leansBack = [&] { return ahead("Head", "Hips").z < upright - 0.08f; };
    EXPECT_TRUE(bob.Sees(leansBack, 0.3f));
    EXPECT_TRUE(bob.Sees([&] { return ahead("Head", "Hips").z > upright - 0.03f; }, 1));

    // At ten frames a second each step is long, which is where a springy movement would fail to
    // come to rest. Five looks in a row are taken, since a single one might meet it in passing.
    story.peers.SetFrameRate(bob.game, 10);
    ann.game.Do([] {
        ZelvorCharacter& me = *Yard::Rig().myCharacter;
        me.TakeDamage(10, DamageType::KillVolume, 0, me.object, me.object);
    });
    ASSERT_TRUE(ann.Plays("wait 2"));
    for (int frame = 0; frame < 5; ++frame) {
        EXPECT_LT(bob.Ask([] { return HostsBody().Get<TrackedBody>()->dip; }), 0.01f) << "its knees settle";
        ASSERT_TRUE(ann.Plays("wait 0.1"));
    }
}

TEST(Body, DrawsUpItsLegsInAJumpAndReachesForTheGround) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(ann.Plays("look 0,1.7,40 \n wait 0.5"));
    std::vector<float> legs;
    // Starts the jump without waiting for its end, so that Bob can watch it from the beginning.
    ann.Begins("tap Space");
    const auto isInTheAir = [] { return HostsBody().Get<Animator>()->State() == "Fly"; };
    ASSERT_TRUE(bob.Sees(isInTheAir, 1));
    // The limit ends the loop after some 3.3 seconds, should the body never land.
    while (bob.Ask(isInTheAir) && legs.size() < 200) {
        legs.push_back(
            bob.Ask([] { return Distance(JointOf(HostsBody(), "Hips"), JointOf(HostsBody(), "Foot.L")); }));
        story.peers.Run(1 / 60.0f);
    }
    ASSERT_GT(legs.size(), 20u);
    const auto top = std::ranges::min_element(legs);
    // The legs must be longer both before and after their shortest moment. If that were the first
    // sample, the range before it would be empty, `max_element` would return `top` itself and the
    // check would fail, as it should.
    EXPECT_LT(*top, *std::max_element(legs.begin(), top) - 0.08f);
    EXPECT_LT(*top, *std::max_element(top, legs.end()) - 0.08f);
}

TEST(Body, FallsOutOfItsStrideOverItsKnees) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    ASSERT_TRUE(ann.Plays("look 0,1.7,40 \n hold W \n wait 0.5"));
    // Measured from the hips, so the way the whole body covers between two steps doesn't count.
    const auto legs = [] {
        const auto of = [](const char* bone) { return JointOf(HostsBody(), bone); };
        return std::array{of("Foot.L") - of("Hips"), of("Foot.R") - of("Hips")};
    };
    const auto bent = [] {
        const Vector3 knee = JointOf(HostsBody(), "Shin.L");
        // The angle between thigh and shin: 0 for a straight leg, more as the knee bends.
        return Angle(knee - JointOf(HostsBody(), "Thigh.L"), JointOf(HostsBody(), "Foot.L") - knee);
    };
    ann.game.Do([] {
        ZelvorCharacter& me = *Yard::Rig().myCharacter;
        me.TakeDamage(10000, DamageType::KillVolume, 0, me.object, me.object);
    });
    std::array<Vector3, 2> before;
    const auto hasFallen = [] { return HostsBody().Get<Ragdoll>()->HasFallen(); };
    // Goes on in small steps and keeps the last pose before the fall, so that `after` is one step
    // later. A jump of the feet would show that the ragdoll didn't start from the stride.
    while (!bob.Ask(hasFallen)) {
        before = bob.Ask(legs);
        story.peers.Run(1 / 90.0f);
    }
    const std::array<Vector3, 2> after = bob.Ask(legs);
    for (const std::size_t foot : {0, 1})
        EXPECT_LT(Distance(before[foot], after[foot]), 0.2f);
    float most = 0;
    // The knees bend at some moment of the fall, so the greatest angle within a second counts.
    for (int frame = 0; frame < 60; ++frame) {
        story.peers.Run(1 / 60.0f);
        most = std::max(most, bob.Ask(bent));
    }
    EXPECT_GT(most, 70);
}

TEST(Body, FallsToTheGroundWhereverTheShotCameFrom) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann");
    const Vector3 place = ann.Ask([] { return Yard::Rig().transform.Position(); });
    const Ref<SceneObject> shooter = ann.Ask([&] {
        const Ref<SceneObject> alien = network->Create("BugModel2AI", place + Vector3{0, 0, 30}, {});
        alien->Get<TalvecAISystem>()->isPosessed = true;
        return alien;
    });
    // The shooter stays in its place and the body turns, so each shot meets it from another side.
    for (const char* ahead : {"look 0,1.7,90", "look 90,1.7,0", "look 0,1.7,-90"}) {
        ASSERT_TRUE(ann.Plays(std::string(ahead) + "\n wait 0.5"));
        ann.game.Do(
            [&] { Yard::Rig().myCharacter->TakeDamage(10000, DamageType::Bullet, 0, shooter, shooter); });
        ASSERT_TRUE(ann.Plays("wait 1.8"));
        // Both must be low: a body that kneels or sits would keep its head up.
        for (const char* bone : {"Head", "Hips"})
            EXPECT_LT(bob.Ask([&] { return JointOf(HostsBody(), bone).y; }) - place.y, 0.5f)
                << ahead << ", " << bone;
        ann.game.Do([] { Yard::Rig().myCharacter->ReviveActor(); });
        // She must stand again before the next shot.
        ASSERT_TRUE(ann.Plays("wait 6"));
    }
}

TEST(Body, OthersAndLatecomersSeeItsGaitItsGripItsCollapseAndItsRise) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    ann.game.Do([] { AppSettings::instance->playerRespawnDelay = 30; });
    ASSERT_TRUE(ann.Plays("wait 1 \n draw \n look 40,1.7,0"));
    Story::Player& bob = story.Join("Bob", "Ann");
    const auto goes = [](const char* gait) {
        // Copies `gait`, since the lambda is used after `goes` has returned.
        return [=] { return HostsBody().Get<Animator>()->State() == gait; };
    };
    ASSERT_TRUE(bob.Plays("wait 0.5"));
    // Ann drew before Bob joined, so he has to learn of the grip on his arrival.
    EXPECT_EQ(bob.Ask([] { return HostsBody().Get<HandPoseController>()->PoseName(false); }), "Grip");
    for (const auto& [key, gait] :
         {std::pair{"W", "Run forward"}, {"S", "Run back"}, {"A", "Run left"}, {"D", "Run right"}}) {
        ASSERT_TRUE(ann.Plays("hold " + std::string(key)));
        EXPECT_TRUE(bob.Sees(goes(gait), 1)) << gait;
        ASSERT_TRUE(ann.Plays("release " + std::string(key)));
    }
    EXPECT_TRUE(bob.Sees(goes("Idle"), 1));
    ASSERT_TRUE(bob.Plays("wait 0.6"));
    bob.game.Do([] {
        for (const char* foot : {"Foot.L", "Foot.R"}) {
            const Vector3 ankle = JointOf(HostsBody(), foot);
            EXPECT_NEAR(ankle.y - HostsBody().Get<TrackedBody>()->ground->Below(ankle, 1).value().point.y,
                        0.1f, 0.03f);
        }
    });
    ASSERT_TRUE(ann.Plays("look ~0,14,10 \n tap MouseRight 0.9"));
    EXPECT_TRUE(bob.Sees(goes("Fly"), 1));

    ASSERT_TRUE(ann.Plays("wait 0.6"));
    ann.game.Do([] {
        ZelvorCharacter& me = *Yard::Rig().myCharacter;
        me.TakeDamage(10000, DamageType::KillVolume, 0, me.object, me.object);
    });
    ASSERT_TRUE(ann.Plays("wait 1.5"));
    // Cleo comes when Ann already lies there, so unlike Bob she hasn't seen the fall and must
    // still find the body down.
    Story::Player& cleo = story.Join("Cleo", "Ann");
    ASSERT_TRUE(ann.Plays("wait 1.5"));
    const Vector3 grave = ann.Ask([] { return Yard::Rig().transform.Position(); });
    const auto headHeight = [&] { return JointOf(HostsBody(), "Head").y - grave.y; };
    for (Story::Player* other : {&bob, &cleo}) {
        // Anything from -0.15 to 0.75 is lying. The fall may end differently on each screen, so
        // the place of the hips is only roughly checked.
        EXPECT_NEAR(other->Ask(headHeight), 0.3f, 0.45f);
        EXPECT_LT(other->Ask([&] { return Distance(JointOf(HostsBody(), "Hips"), grave); }), 3);
    }

    ann.game.Do([] { Yard::Rig().myCharacter->ReviveActor(); });
    // Catching the head halfway proves that the body rises, and doesn't just appear standing.
    EXPECT_TRUE(cleo.Sees([&] { return headHeight() > 0.8f && headHeight() < 1.3f; }, 1)) << "it gets up";
    EXPECT_TRUE(cleo.Sees([&] { return headHeight() > 1.5f; }, 1));
}

}  // namespace
