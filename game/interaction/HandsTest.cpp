/*
 * Plays short scripts of hand moves and key presses in a test scene and checks what the hands hold
 * and where things end up. The tests with a `Yard` have one player in a furnished scene, while
 * those with a `Story` set up their own players, up to two on a network. `Plays` runs a script,
 * and `Do` and `Ask` run code inside a player's game. Each test builds its own scene, but steps
 * within a test build on each other, so their order matters.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Create.h"
#include "engine/physics/SphereCollider.h"
#include "game/interaction/haptics/VibrationManager.h"
#include "game/interaction/items/VRNetworkGrab.h"
#include "game/spares/players/CorePlayer.h"
#include "game/spares/things/PhysicButtonRbController.h"
#include "game/testing/Yard.h"
#include "game/testing/YardRun.h"
#include "game/weapons/carrying/WeaponNetManager.h"

namespace {

using Grip = AppSettings::GripType;

// Each case presses once, releases and presses again, and looks at the hand after each step.
// Permanent grip treats the torch just as Toggle does, since a torch is no weapon.
TEST(Hands, TakeAndLetGoAsThePlayerHasChosen) {
    struct Case {
        Grip grip;
        std::string thing, side, key;
        bool staysAfterRelease, staysAfterSecondPress;
    };
    // The torch toggles, the cube doesn't. Only weapons stay in the hand for good.
    for (const Case& one : {Case{Grip::Toggle, "Torch", "right", "RightGrip", true, false},
                            Case{Grip::Toggle, "Cube", "left", "LeftGrip", false, false},
                            Case{Grip::Hold, "Torch", "left", "LeftGrip", false, false},
                            Case{Grip::Permanent, "Torch", "right", "RightGrip", true, false}}) {
        SCOPED_TRACE(std::string(NameOf(one.grip)) + " " + one.thing);
        const Side side = one.side == "left" ? Side::Left : Side::Right;
        Yard yard;
        yard.Choose([&](AppSettings& settings) {
            settings.gripType = one.grip;
            // The hand under test is made the main hand, so left and right cases differ in nothing
            // else.
            settings.mainHand =
                side == Side::Left ? AppSettings::MainHand::Left : AppSettings::MainHand::Right;
        });
        ASSERT_TRUE(yard.Plays("reach " + one.thing + " " + one.side + "\n wait 0.1 \n hold " + one.key +
                               "\n wait 0.2"));
        EXPECT_EQ(yard.Held(side), one.thing);
        ASSERT_TRUE(yard.Plays("release " + one.key + "\n wait 0.1"));
        EXPECT_EQ(!yard.Held(side).empty(), one.staysAfterRelease);
        // The hand must end up empty in all four cases, also where the release has already emptied
        // it.
        ASSERT_TRUE(yard.Plays("tap " + one.key + "\n wait 0.1"));
        EXPECT_EQ(!yard.Held(side).empty(), one.staysAfterSecondPress);
    }
}

TEST(Hands, PullFromAfarOnlyWhatTheyPointAt) {
    Yard yard;
    // Points at a spot with nothing to take, so holding the grip must leave the hand empty.
    ASSERT_TRUE(yard.Plays("aim -6,1,0 right \n hold RightGrip \n wait 0.3"));
    EXPECT_EQ(yard.Held(), "");
    // The key is let go first so that the next hold counts as a new press. The longer wait gives
    // the cube time to arrive.
    ASSERT_TRUE(yard.Plays("release RightGrip \n aim \"Far cube\" right \n hold RightGrip \n wait 1.2"));
    EXPECT_EQ(yard.Held(), "Far cube");
    // Being held is not enough: the cube must also have come all the way to the hand.
    EXPECT_LT(Distance(yard.PlaceOf("Far cube"), yard.PlaceOf("Right hand")), 0.02f);
}

TEST(Hands, PullFromAfarUnderEachGripSetting) {
    for (const Grip grip : {Grip::Toggle, Grip::Hold, Grip::Permanent}) {
        Yard yard;
        yard.Choose([&](AppSettings& settings) { settings.gripType = grip; });
        ASSERT_TRUE(yard.Plays("aim \"Far cube\" left \n hold LeftGrip \n wait 1.2"));
        EXPECT_EQ(yard.Held(Side::Left), "Far cube") << NameOf(grip);
    }
}

// Both sides run the same stages, each side in a fresh yard. Within a side the stages share that
// yard, so each one starts from what the last one left behind.
TEST(Hands, OfEitherMainHandDoAllThatTheYardOffers) {
    for (const Side side : {Side::Right, Side::Left}) {
        Yard yard;
        yard.player.game.Do([&] { YardRun::ChooseMainHand(side); });
        for (const YardRun::Stage& stage : YardRun::Stages(side)) {
            // A failed stage ends the test, as the later ones would start from the wrong state.
            ASSERT_TRUE(yard.Plays(stage.script)) << stage.what;
            ASSERT_TRUE(yard.player.Ask(stage.hasWorked)) << NameOf(side) << " " << stage.what;
        }
    }
}

TEST(Hands, FeelPulsesAndSoundsAndTheirTriggersCanBeAskedFor) {
    // Stands in for a controller and adds up the strength of all vibrations, one sum for each
    // side.
    struct Nerve : InputSource {
        void Read(Input&) override {}
        void Vibrate(Side side, float strength, float, float) override { felt[int(side)] += strength; }
        float felt[2] = {};
    };
    const auto nerve = std::make_shared<Nerve>();
    Yard yard;
    yard.player.game.Do([&] {
        input->sources.push_back(nerve);
        Yard::Rig().RightHand->Feel(1, 0.1f);
        // Checked before the manager is triggered below, so that its pulses can't be mistaken for
        // this one.
        EXPECT_EQ(nerve->felt[int(Side::Right)], 0) << "the player has not chosen to";
        VibrationManager::instance->TriggerVibration(0, Side::Left);
        VibrationManager::instance->TriggerVibration(Sound{"interface/error"}, Side::Right);
    });
    // The wait lets the vibrations play, and the trigger stays down for the questions at the end.
    ASSERT_TRUE(yard.Plays("hold LeftTrigger \n wait 0.5"));
    EXPECT_GT(nerve->felt[int(Side::Left)], 0);
    // The two sums are compared, not single pulses: over the same time the sound must shake the
    // right hand more than the numbered pattern shakes the left.
    EXPECT_GT(nerve->felt[int(Side::Right)], nerve->felt[int(Side::Left)]);
    yard.player.game.Do([] {
        EXPECT_TRUE(CorePlayer::IsPressingTrigger(Side::Left));
        EXPECT_FALSE(CorePlayer::IsPressingTrigger(Side::Right));
        EXPECT_NEAR(CorePlayer::GetPlayerHeight(), 1.7f, 0.01f);
    });
}

TEST(Hands, ThrowIntoTheBinAndWorkSwitches) {
    Yard yard;
    // Takes the cube, draws the hand back and swings it forward; the last wait gives the cube time
    // to fly and settle.
    ASSERT_TRUE(yard.Plays(R"(
        reach Cube right
        hold RightGrip
        wait 0.2
        hand right 0,-0.5,-0.2 0,0,0 0.5
        wait 0.2
        throw right 0,0.1,0.65 0.3
        wait 2.5)"));
    // Measured between the origins of both objects; a failure prints how far along z the cube
    // came.
    EXPECT_LT(Distance(yard.PlaceOf("Cube"), yard.PlaceOf("Bin")), 0.95f) << yard.PlaceOf("Cube").z;

    // The grip is only tapped, so the torch has to stay in the hand for the trigger to reach it.
    ASSERT_TRUE(yard.Plays("reach Torch left \n wait 0.1 \n tap LeftGrip \n tap LeftTrigger"));
    EXPECT_TRUE(yard.IsShown("Glow"));

    // Moves only in x, from 0.6 to 0.4, at the depth of the switch.
    ASSERT_TRUE(yard.Plays("hand right 0.6,-0.37,0.51 0,0,0 0.3 \n hand right 0.4,-0.37,0.51 0,0,0 0.3"));
    EXPECT_FALSE(yard.IsShown("Lantern")) << "a finger that comes from the side doesn't press";
    // Draws back to z 0.35 first and then pushes on to 0.53, so this time the finger comes from
    // the front.
    ASSERT_TRUE(yard.Plays("hand right 0.4,-0.37,0.35 0,0,0 0.3 \n hand right 0.4,-0.37,0.53 0,0,0 0.3"));
    EXPECT_TRUE(yard.IsShown("Lantern"));
    // Goes down from y -0.4 to -0.62, which is not deep enough to switch anything.
    ASSERT_TRUE(yard.Plays("hand left -0.42,-0.4,0.5 0,0,0 0.3 \n hand left -0.42,-0.62,0.5 0,0,0 0.3"));
    EXPECT_TRUE(yard.IsShown("Lantern")) << "the plunger is only half way in";
    // Another 0.06 down completes the press, and the lantern that the switch lit goes out.
    ASSERT_TRUE(yard.Plays("hand left -0.42,-0.68,0.5 0,0,0 0.1"));
    EXPECT_FALSE(yard.IsShown("Lantern"));
}

// The same deeds without tracked hands: the player looks at a thing and taps one key to press it,
// take it or let it go.
TEST(Hands, OfKeysTakeCarryLetGoAndPress) {
    Yard yard(Story::Gear::Mouse);
    ASSERT_TRUE(yard.Plays("look Switch \n tap G"));
    EXPECT_TRUE(yard.IsShown("Lantern"));
    ASSERT_TRUE(yard.Plays("look Plunger \n tap G"));
    EXPECT_FALSE(yard.IsShown("Lantern"));

    // Takes the cube, then turns towards negative z and walks that way with it.
    ASSERT_TRUE(yard.Plays("look Cube \n tap G \n wait 0.3 \n look 0,1.7,-9 \n tap W 0.6"));
    EXPECT_LT(Distance(yard.PlaceOf("Cube"), yard.PlaceOf("Right hand")), 0.02f);
    ASSERT_TRUE(yard.Plays("tap G \n wait 1"));
    // The low z shows that the cube was carried along, and the low y that it fell once it was let
    // go.
    EXPECT_LT(yard.PlaceOf("Cube").z, -4);
    EXPECT_LT(yard.PlaceOf("Cube").y, 0.1f);
}

// Covers both ways in which a held thing can vanish: the cube is destroyed, the torch is only
// switched off.
TEST(Hands, AreFreeAgainWhenWhatTheyHoldIsHiddenOrGone) {
    Yard yard;
    ASSERT_TRUE(
        yard.Plays("reach Cube right \n reach Torch left \n hold RightGrip \n hold LeftGrip \n wait 0.3"));
    int drops = 0;
    yard.player.game.Do([&] {
        // Listens before the things vanish, because the drops are expected within this same call.
        for (const Ref<VRInteractor>& hand : {Yard::Rig().LeftHand, Yard::Rig().RightHand})
            hand->heldItem->dropEvent.Listen([&] { ++drops; });
        FindByName("Cube")->Destroy();
        FindByName("Torch")->SetActive(false);
    });
    // One drop for each hand; a thing that told of it twice would fail here.
    EXPECT_EQ(drops, 2);
    // The joined names are empty only if both hands are.
    EXPECT_EQ(yard.Held(Side::Left) + yard.Held(Side::Right), "");
    // The right hand, whose cube no longer exists, must be able to take something new.
    ASSERT_TRUE(
        yard.Plays("release LeftGrip \n release RightGrip \n wait 0.6 \n aim \"Far cube\" right \n hold "
                   "RightGrip \n wait 0.3"));
    EXPECT_EQ(yard.Held(), "Far cube");
}

TEST(Hands, ShareAThingOnSprings) {
    Yard yard;
    yard.player.game.Do([] {
        // Set before the first grip; with this hold type the second hand joins in instead of
        // taking the cube away.
        FindByName("Cube")->Get<VRInteractableItem>()->holdType = HoldSettings::HoldType::SPRING_JOINT;
    });
    ASSERT_TRUE(
        yard.Plays("reach Cube right \n hold RightGrip \n reach Cube left \n hold LeftGrip \n wait 0.2"));
    // Each hand names the same cube, hence its name twice.
    EXPECT_EQ(yard.Held(Side::Left) + yard.Held(Side::Right), "CubeCube");
    ASSERT_TRUE(yard.Plays("release LeftGrip \n hand right 0.2,0,0.4 \n wait 3"));
    EXPECT_EQ(yard.Held(Side::Left) + yard.Held(Side::Right), "Cube");
    // After three seconds on one hand alone the cube must still hang well above the floor.
    EXPECT_GT(yard.PlaceOf("Cube").y, 1.5f);
}

TEST(Hands, TakeASharedThingOutOfAnotherPlayersHand) {
    Story story;
    Story::Player& ann = story.Host("Ann", Story::Gear::Headset);
    Story::Player& bob = story.Join("Bob", "Ann", Story::Gear::Headset);
    // Makes a condition that can be asked in either player's game. Player 0 stands for nobody, and
    // then the network owner is not compared, since somebody still owns a thing that no one holds.
    const auto holder = [](int player) {
        return [=] {
            const Ref<VRNetworkGrab> thing = FindFirst<VRNetworkGrab>();
            return thing && thing->currentGrabOwner() == player &&
                   (player == 0 || thing->object.Get<NetworkView>()->Owner() == player);
        };
    };
    ASSERT_TRUE(ann.Plays("wait 1"));
    // Created right where Ann's left hand is, so that she can grip it without reaching.
    ann.game.Do([] { network->Create("Shared thing", Yard::Rig().LeftHand->transform.Position(), {}); });
    ASSERT_TRUE(ann.Plays("hold LeftGrip \n hand left -0.2,-0.2,0.4 \n wait 0.5"));
    EXPECT_TRUE(ann.Ask([] { return bool(Yard::Rig().LeftHand->heldItem); }));
    EXPECT_TRUE(bob.Sees(holder(1), 2));
    // The plate exists only in Bob's game, so it has to learn from the shared thing itself that it
    // is Ann's.
    const Ref<PhysicButtonRbController> button = bob.Ask([] {
        const Ref<SceneObject> plate =
            CreateEmpty("Plate", {.position = FindFirst<VRNetworkGrab>()->transform.Position()});
        plate->Add<SphereCollider>()->SetTrigger(true);
        return plate->Add<PhysicButtonRbController>();
    });
    EXPECT_TRUE(bob.Sees([&] { return button->lastPlayer == 1; }, 1))
        << "a button knows whose thing touches it";

    // Puts Bob's rig 0.4 to the side of the thing and keeps its height, so that his hand can reach
    // it.
    bob.game.Do([] {
        const Vector3 thing = FindFirst<VRNetworkGrab>()->transform.Position();
        Transform& rig = Yard::Rig().transform;
        rig.SetPosition({thing.x - 0.4f, rig.Position().y, thing.z});
    });
    ASSERT_TRUE(bob.Plays(R"(
        reach "Shared thing" left
        wait 0.1
        hold LeftGrip)"));
    EXPECT_TRUE(ann.Sees(holder(2), 2));
    // Ann never let go of the grip; her hand is empty because Bob took the thing.
    EXPECT_FALSE(ann.Ask([] { return bool(Yard::Rig().LeftHand->heldItem); }));
    ASSERT_TRUE(bob.Plays("wait 0.3 \n release LeftGrip"));
    EXPECT_TRUE(ann.Sees(holder(0), 2));
}

// Presses the grip twice at the same place. Only the hand's `manipulating` flag differs, so the
// first press must leave the weapon stored and the second must take it.
TEST(Hands, TellOfAWeaponLeavingItsSlotOnlyOnceItIsTaken) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("wait 1 \n hand left -0.2,-0.1,0.5"));
    Ref<WeaponNetManager> gun;
    ann.game.Do([&] {
        gun = network->Create("AK2_Rifle", Yard::Rig().LeftHand->transform.Position(), {})
                  ->Get<WeaponNetManager>();
        // Set together with the creation, before the hand gets a frame in which to take the gun.
        Yard::Rig().LeftHand->manipulating = true;
    });
    ASSERT_TRUE(ann.Plays("wait 0.02"));
    ann.game.Do([&] {
        VRInteractableItem::FreezeItem(gun->object);
        gun->SetWeaponStored(true);
    });
    ASSERT_TRUE(ann.Plays("wait 0.1 \n tap LeftGrip"));
    // A press that takes nothing must not report the weapon as gone.
    EXPECT_TRUE(gun->IsStored());
    ann.game.Do([] { Yard::Rig().LeftHand->manipulating = false; });
    ASSERT_TRUE(ann.Plays("hold LeftGrip \n wait 0.1"));
    EXPECT_FALSE(gun->IsStored());
}

// 350 things make 350 * 349 / 2 = 61,075 pairs, so blind draws from 10,000 numbers would give
// about six clashes.
TEST(Items, NeverShareAnIdWithALivingOne) {
    Yard yard;
    // So many of 10,000 numbers would hardly ever all differ by chance.
    constexpr std::size_t Count = 350;
    std::set<std::string> ids;
    yard.player.game.Do([&] {
        for (std::size_t i = 0; i < Count; ++i) {
            const Ref<SceneObject> thing = Create(*Template("Loose thing"));
            // Switched off but not destroyed, so its id is still in use.
            thing->SetActive(false);
            ids.insert(thing->Get<VRInteractableItem>()->itemUID);
        }
    });
    // The set swallows duplicates, so a single shared id would make it smaller.
    EXPECT_EQ(ids.size(), Count);
}

}  // namespace
