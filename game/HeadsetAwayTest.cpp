/*
 * Takes a simulated headset away from a player in several scenes and checks that she stands still,
 * keeps what she held and can go on afterwards. A script first brings her into the situation; then
 * SetUp replaces her input with a HeadsetDevice that gets its state from TestRuntime. The tests
 * change that state, let frames pass with Run and compare snapshots from Now. The runtime is one
 * shared object, so each test has to set it up and clear it again.
 */
#include <gmock/gmock.h>

#include <cstdlib>

#include "engine/headset/HeadsetDevice.h"
#include "engine/headset/testing/TestRuntime.h"
#include "engine/input/Input.h"
#include "game/player/movement/RigTravel.h"
#include "game/testing/Yard.h"
#include "game/units/testing/Riding.h"
#include "game/weapons/guns/VRGunHandler.h"

// What a player held when the headset came off, another program came in front, or its software was lost.

namespace {

// The test compares both the name and the scene to know what to expect, so changing one of them
// here calls for a change there.
struct Where {
    const char *name, *scene;
    /// What somebody does there before.
    void (*begin)(Story&, Story::Player&);
};

// These beginnings run before the headset takes over, while the player's scripts still move her
// hands.
const Where places[] = {
    {"Hangar", "MainMenu", [](Story&, Story::Player& ann) { EXPECT_TRUE(ann.Plays("wait 4")); }},
    {"Match", "Tutorial",
     [](Story&, Story::Player& ann) {
         EXPECT_TRUE(ann.Plays("until health > 0 \n wait 2 \n draw \n wait 1"));
     }},
    {"Vehicle", "gallery/vehicles",
     [](Story& story, Story::Player& ann) {
         Riding rider(story, ann);
         EXPECT_TRUE(ann.Plays("until health > 0 \n wait 0.7"));
         SceneObject& tank = *ann.Ask([] { return FindByName("Tank"); });
         EXPECT_TRUE(rider.TeleportsOnto(tank));
         EXPECT_TRUE(rider.TakesHandles(tank));
     }},
    {"Editor", "WorldEditor",
     [](Story&, Story::Player& ann) { EXPECT_TRUE(ann.Plays("until health > 0 \n wait 3")); }},
};

class HeadsetAway : public testing::TestWithParam<Where> {
protected:
    // When this skips, the test's body is left out but TearDown still runs, with an empty device.
    void SetUp() override {
        if (!std::getenv("DISPLAY"))
            GTEST_SKIP() << "There are no graphics on this machine; run this below xvfb-run.";
        // The OpenXR loader looks here for the runtime to use, so it must be set before the device
        // is made.
        setenv("XR_RUNTIME_JSON", TEST_RUNTIME, true);
        headset = {.kind = "oculus/touch_controller"};
        GetParam().begin(story, ann);
        ann.game.Do([&] {
            // The simulated hands squeeze nothing at first, and yet they have to keep what the
            // script has taken.
            AppSettings::instance->gripType = AppSettings::GripType::Toggle;
            // This has to come before the sources are replaced, since it reads the hands from the
            // old ones.
            TakeOverHands();
            device = std::make_shared<HeadsetDevice>();
            device->searchPause = {};
            input->sources = {device};
        });
        Run(1);
    }
    void TearDown() override {
        // The input lets go of the device first, so that the reset below destroys it. Faults are
        // looked at only then, to include those of its closing, and before they are wiped for the
        // next test.
        ann.game.Do([&] { input->sources.clear(); });
        device.reset();
        EXPECT_THAT(headset.faults, testing::IsEmpty());
        headset = {};
    }

    /// They stay where the script has left them.
    void TakeOverHands() {
        for (const Side side : {Side::Left, Side::Right}) {
            const TrackedPose& hand = input->Hand(side);
            const auto& [place, turn] = std::pair(hand.position, hand.rotation);
            // OpenXR looks along negative z, the game along positive z. So z changes its sign, and
            // of the rotation x and y do: a hand at (0.2, 1.3, 0.4) goes to (0.2, 1.3, -0.4), and
            // a quarter turn (0, 0.71, 0, 0.71) becomes (0, -0.71, 0, 0.71).
            headset.hands[side == Side::Right].pose = {{place.x, place.y, -place.z},
                                                       {-turn.x, -turn.y, turn.z, turn.w}};
        }
    }
    // Keeps the order of a headset's frame: await it, let the game run, then show it, here without
    // drawing anything. Only whole frames are run, so it may take slightly longer than asked.
    void Run(float seconds) {
        constexpr float Frame = 1 / 30.0f;
        for (; seconds > 0; seconds -= Frame) {
            ann.game.Do([&] { device->AwaitFrame(); });
            story.peers.Run(Frame);
            ann.game.Do([&] { device->Show([](std::span<const EyePicture>) {}); });
        }
    }
    /// All that there is, or none.
    void Press(bool all) {
        // Becomes 1 or 0. A release is thus told as an explicit 0 for each part, and a press also
        // pushes both sticks into a corner.
        const float push = all;
        for (TestRuntime::Hand& hand : headset.hands) {
            hand.values.clear();
            for (const char* part : {"trigger/value", "squeeze/value", "x/click", "a/click", "y/click",
                                     "b/click", "menu/click", "thumbstick/click"})
                hand.values.emplace_back(part, push);
            hand.stickX = hand.stickY = push;
        }
    }

    /// Where the player is, what the hands hold, and what is left in the gun.
    struct State {
        Vector3 place, gaze;
        std::string left, right;
        int bullets = 0;
        bool hasMenu = false;
    };
    // Copies everything inside the player's game, so that two moments can be compared outside it.
    // An empty hand gives an empty name, and bullets are counted for the right hand only, 0
    // without a gun.
    State Now() {
        return ann.Ask([] {
            const ZelvorPlayerController& rig = Yard::Rig();
            const auto held = [](const Ref<VRInteractor>& hand) {
                return hand->heldItem ? hand->heldItem->itemUID : std::string();
            };
            const Ref<VRInteractableItem> item = rig.RightHand->heldItem;
            const Ref<VRGunHandler> gun = item ? item->object.Get<VRGunHandler>() : nullptr;
            return State{RigTravel::Feet(rig), rig.transform.Forward(),      held(rig.LeftHand),
                         held(rig.RightHand),  gun ? gun->BulletsLeft() : 0, rig.contextualUIOpen};
        });
    }
    // What the hands hold is left to the caller, because handles may be lost on the way. For the
    // gaze 0.05 is a turn of about 3 degrees.
    static void ExpectSame(const State& now, const State& before) {
        constexpr float Still = 0.05f;
        EXPECT_LT(Distance(now.place, before.place), Still);
        EXPECT_LT(Distance(now.gaze, before.gaze), Still);
        EXPECT_EQ(now.bullets, before.bullets);
        EXPECT_EQ(now.hasMenu, before.hasMenu);
    }

    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, GetParam().scene);
    TestRuntime& headset = TestRuntime::Get();
    std::shared_ptr<HeadsetDevice> device;
};

INSTANTIATE_TEST_SUITE_P(In, HeadsetAway, testing::ValuesIn(places),
                         [](const auto& place) { return place.param.name; });

TEST_P(HeadsetAway, LeavesThePlayerStandingStillWithWhatWasHeldWhateverIsPressedMeanwhile) {
    // In the vehicle it is the tank's handle that fills the right hand.
    const bool isArmed =
        GetParam().scene != std::string("MainMenu") && GetParam().scene != std::string("WorldEditor");
    EXPECT_EQ(!Now().right.empty(), isArmed);
    // Each way is one flag that gets flipped and flipped back. Two of them are normally true and
    // the menu's is normally false, so the same code serves all three.
    const std::pair<const char*, bool TestRuntime::*> ways[] = {{"taken off", &TestRuntime::isWorn},
                                                                {"another program", &TestRuntime::hasMenu},
                                                                {"lost", &TestRuntime::isThere}};
    float ahead = 1;
    for (const auto& [name, flag] : ways) {
        SCOPED_TRACE(name);
        const State before = Now();
        // And back, since not everywhere there is so much room.
        headset.hands[0].stickY = std::exchange(ahead, -ahead);
        // The trigger and the stick are still pressed when the headset goes. Bullets may be spent
        // by that, which is why later states are compared with the one when away and not with the
        // one before.
        headset.hands[1].values = {{"trigger/value", 1.0f}};
        Run(0.4f);
        EXPECT_GT(Distance(Now().place, before.place), 0.1f) << "the stick is felt";
        headset.*flag = !(headset.*flag);
        // What has begun to move comes to rest.
        Run(1.5f);
        const State away = Now();
        Press(true);
        Run(1.5f);
        ExpectSame(Now(), away);
        // The headset returns while everything is still pressed. Even then nothing may move or be
        // dropped before the buttons are released.
        headset.*flag = !(headset.*flag);
        Run(1.5f);
        const State back = Now();
        ExpectSame(back, away);
        // Handles are let go of when the hands may be anywhere.
        if (flag != &TestRuntime::isThere || GetParam().scene != std::string("gallery/vehicles")) {
            EXPECT_EQ(back.left, before.left);
            EXPECT_EQ(back.right, before.right);
        }
        Press(false);
        Run(0.3f);
        const bool isPaused = ann.Ask([] { return AppSettings::instance->isPaused; });
        // Only the match is paused, and only when the headset was taken off or lost, not when
        // another program came in front.
        EXPECT_EQ(isPaused, GetParam().name == std::string("Match") && flag != &TestRuntime::hasMenu);
        if (isPaused) {
            // Leaves the pause through the menu button, so that the next way starts with a player
            // who can walk.
            headset.hands[0].values = {{"menu/click", 1.0f}};
            Run(0.2f);
            Press(false);
            Run(0.3f);
        }
    }
    // All works as before; who has let go of the handles has to take them again.
    if (GetParam().scene == std::string("gallery/vehicles"))
        return;
    const State before = Now();
    // The right stick turns the player, so the gaze is compared here and not the place.
    headset.hands[1].stickX = 1;
    Run(0.5f);
    EXPECT_GT(Distance(Now().gaze, before.gaze), 0.1f);
}

}  // namespace
