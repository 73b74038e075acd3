#include "engine/headset/HeadsetDevice.h"

#include <GL/gl.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <thread>

#include "engine/headset/StillPicture.h"
#include "engine/headset/testing/TestRuntime.h"
#include "engine/input/Input.h"
#include "engine/testing/TestGame.h"

using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

namespace {

/// Games in which a headset is worn.
class Worn : public testing::Test {
protected:
    void SetUp() override {
        if (!std::getenv("DISPLAY"))
            GTEST_SKIP() << "There are no graphics on this machine; run this below xvfb-run.";
        setenv("XR_RUNTIME_JSON", TEST_RUNTIME, true);
        test = {};
        game.Get().log.Written.Listen([this](const LogEntry& entry) { log.push_back(entry.text); });
        device = std::make_shared<HeadsetDevice>();
        device->searchPause = {};
        game.Do([&] { input->sources = {device}; });
    }
    void TearDown() override {
        game.Do([&] { input->sources.clear(); });
        device.reset();
        EXPECT_THAT(test.faults, IsEmpty());
    }

    /// Lets frames pass; each eye sees one colour.
    void Run(int frames) {
        for (; frames > 0; --frames) {
            game.Do([&] { wasAwaited = device->AwaitFrame(); });
            game.Step();
            game.Do([&] {
                device->Show([&](std::span<const EyePicture> eyes) {
                    Paint(eyes[0], 200);
                    Paint(eyes[1], 100);
                });
            });
        }
    }
    static void Paint(const EyePicture& eye, std::uint8_t red) {
        std::vector<std::uint8_t> pixels(std::size_t(eye.width) * eye.height * 4, red);
        glBindTexture(GL_TEXTURE_2D, eye.texture);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, eye.width, eye.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        pixels.data());
    }

    TestRuntime& test = TestRuntime::Get();
    TestGame game;
    std::vector<std::string> log;
    std::shared_ptr<HeadsetDevice> device;
    bool wasAwaited = false;
};

TEST_F(Worn, EachEyeSeesItsPicture) {
    Run(10);
    EXPECT_TRUE(wasAwaited);
    EXPECT_GE(test.shownFrames, 7);
    ASSERT_EQ(test.seen[0].pixels.size(), 96 * 80 * 4u);
    EXPECT_EQ(test.seen[0].pixels[0], 200);
    EXPECT_EQ(test.seen[1].pixels[0], 100);
    game.Do([] {
        EXPECT_EQ(input->headset.runtime, "Test runtime");
        EXPECT_EQ(input->headset.model, "Test headset");
        EXPECT_TRUE(input->headset.isShowing && input->headset.hasFocus);
    });
}

TEST_F(Worn, StillPicturesTakeThePlaceOfTheSceneAreGivenOnceAndOutliveALoss) {
    Image sign(4, 2, {10, 20, 30});
    sign.At(0, 0) = {1, 2, 3, 4};
    Run(10);
    game.Do([&] {
        *stillPictures = {
            {std::make_shared<Image>(8, 8), {0, 0, 6}, {}, {12, 12}},
            {std::make_shared<Image>(sign), {2, 1.5f, 1}, Quaternion::Euler(0, 90, 0), {1, 0.5f}}};
    });
    const int shown = test.shownFrames, given = test.givenPictures;
    Run(10);
    EXPECT_EQ(test.shownFrames, shown);
    EXPECT_EQ(test.givenPictures, given + 2);

    test.isThere = false;
    Run(2);
    test.quads.clear();
    test.isThere = true;
    Run(10);
    ASSERT_EQ(test.quads.size(), 2u);
    const TestRuntime::Quad& quad = test.quads[1];
    EXPECT_THAT(std::vector(quad.picture.pixels.begin(), quad.picture.pixels.begin() + 5),
                ElementsAre(1, 2, 3, 4, 10));
    EXPECT_THAT(quad.position, ElementsAre(2, 1.5f, -1));
    EXPECT_THAT(quad.front, ElementsAre(FloatNear(-1, 1e-4f), FloatNear(0, 1e-4f), FloatNear(0, 1e-4f)));
    EXPECT_EQ((Vector2{quad.width, quad.height}), (Vector2{1, 0.5f}));

    game.Do([] { stillPictures->clear(); });
    Run(1);
    EXPECT_THAT(test.quads, IsEmpty());
    EXPECT_EQ(test.shownFrames, shown + 1);
}

TEST_F(Worn, HeadAndHandsAreWhereTheyAre) {
    test.hands[0].isTracked = false;
    Run(10);
    Vector3 before;
    game.Do([&] {
        EXPECT_TRUE(IsNear(input->Pose(BodyPart::Head).position, {0, 1.7f, 0}));
        EXPECT_FALSE(input->Hand(Side::Left).isTracked);
        const TrackedPose& hand = input->Hand(Side::Right);
        ASSERT_TRUE(hand.isTracked);
        EXPECT_NEAR(hand.position.y, 1.2f, 1e-4f);
        EXPECT_NEAR(hand.position.z, 0.4f, 1e-4f) << "forward";
        EXPECT_TRUE(IsNear(hand.velocity, {0.1f, 0, 0}));
        EXPECT_LT(hand.rotation.Forward().x, -0.3f) << "it has turned to the left";
        EXPECT_NEAR(hand.spin.y, -28.6f, 0.1f);
        before = hand.position;
    });
    Run(90);
    game.Do([&] { EXPECT_NEAR(input->Hand(Side::Right).position.x - before.x, 0.1f, 1e-3f); });
}

TEST_F(Worn, TellsOnceWhenThePlayerHasMadeWhatTheyFaceAhead) {
    Run(10);
    test.wantsCentre = true;
    std::vector<bool> told;
    for (int frame = 0; frame < 6; ++frame) {
        Run(1);
        game.Do([&] { told.push_back(input->headset.wasRecentred); });
    }
    EXPECT_THAT(told, ElementsAre(false, true, false, false, false, false)) << "when places have changed";
}

TEST_F(Worn, EveryCommonControllerWorks) {
    const struct {
        const char* kind;
        int hand;
        const char* part;
        Key key;
    } cases[] = {
        {"valve/index_controller", 1, "trigger/value", Key::RightTrigger},
        {"valve/index_controller", 0, "b/click", Key::LeftUpper},
        {"valve/index_controller", 0, "trackpad/force", Key::LeftMenu},
        {"oculus/touch_controller", 0, "x/click", Key::LeftLower},
        {"oculus/touch_controller", 1, "a/click", Key::RightLower},
        {"oculus/touch_controller", 0, "menu/click", Key::LeftMenu},
        {"htc/vive_controller", 1, "squeeze/click", Key::RightGrip},
        {"htc/vive_controller", 1, "trackpad/touch", Key::RightStickTouch},
        {"microsoft/motion_controller", 0, "thumbstick/click", Key::LeftStick},
        {"microsoft/motion_controller", 1, "trackpad/click", Key::RightLower},
        {"khr/simple_controller", 1, "select/click", Key::RightTrigger},
    };
    Run(10);
    for (const auto& [kind, hand, part, key] : cases) {
        SCOPED_TRACE(std::string(kind) + " " + part);
        test.kind = kind;
        test.hands[std::size_t(hand)].values = {{part, 1.0f}};
        Run(1);
        game.Do([&] {
            EXPECT_TRUE(input->Get(key).wentDown);
            EXPECT_EQ(input->headset.controllers[std::size_t(hand)], kind);
            EXPECT_EQ(input->InUse(), Input::Device::Headset);
        });
        test.hands[std::size_t(hand)].values.clear();
        Run(1);
        game.Do([&] { EXPECT_TRUE(input->Get(key).wentUp); });
    }

    test.kind = "oculus/touch_controller";
    test.hands[1].stickX = -0.5f;
    test.hands[1].stickY = 0.25f;
    Run(1);
    game.Do([] { EXPECT_EQ(input->Stick(Side::Right), (Vector2{-0.5f, 0.25f})); });
}

TEST_F(Worn, HandsFeel) {
    Run(10);
    game.Do([] { input->Vibrate(Side::Right, 0.5f, 0.1f, 110); });
    ASSERT_EQ(test.vibrations.size(), 1u);
    EXPECT_EQ(test.vibrations[0].hand, 1);
    EXPECT_FLOAT_EQ(test.vibrations[0].strength, 0.5f);
    EXPECT_FLOAT_EQ(test.vibrations[0].seconds, 0.1f);
    EXPECT_FLOAT_EQ(test.vibrations[0].frequency, 110);
}

TEST_F(Worn, TheGameChoosesSharpnessAndRate) {
    Run(5);
    game.Do([] {
        EXPECT_THAT(input->headset.possibleRefreshRates, ElementsAre(72, 90));
        input->headset.wantedRefreshRate = 72;
        input->headset.resolutionScale = 1.5f;
    });
    Run(5);
    game.Do([] {
        EXPECT_EQ(input->headset.refreshRate, 72);
        input->headset.wantedRefreshRate = 1000;
        input->headset.resolutionScale = 100;
    });
    EXPECT_EQ(test.seen[0].width, 144);
    EXPECT_EQ(test.seen[0].height, 120);
    Run(5);
    EXPECT_EQ(test.refreshRate, 72) << "there is no other such rate";
    EXPECT_EQ(test.seen[0].width, 192) << "more is not possible";
}

TEST_F(Worn, NothingIsHeldWhileAMenuIsInFrontOrItLiesOnATableNorWhatWasPressedThere) {
    const auto holds = [&] {
        bool pulls = false;
        game.Do([&] {
            pulls = input->Get(Key::LeftTrigger).isHeld;
            EXPECT_EQ(input->Stick(Side::Left).y, pulls ? 1 : 0);
        });
        return pulls;
    };
    const auto press = [&](float push) {
        test.hands[0] = {.values = {{"trigger/value", push}}, .stickY = push};
        Run(1);
    };
    Run(10);
    press(1);
    EXPECT_TRUE(holds());
    test.hasMenu = true;
    Run(5);
    EXPECT_FALSE(holds()) << "the trigger is for the menu now";
    game.Do([&] {
        EXPECT_TRUE(input->headset.isShowing && !input->headset.hasFocus);
        EXPECT_TRUE(input->Pose(BodyPart::Head).isTracked);
    });
    test.hasMenu = false;
    Run(5);
    EXPECT_FALSE(holds()) << "it has closed the menu";
    press(0);
    press(1);
    EXPECT_TRUE(holds());

    test.isWorn = false;
    Run(10);
    EXPECT_FALSE(wasAwaited || holds());
    game.Do([&] {
        EXPECT_FALSE(input->headset.isShowing);
        input->Set(Key::RightLower, 1);
        EXPECT_EQ(input->InUse(), Input::Device::GamePad) << "whose buttons have the same names";
    });
    test.isWorn = true;
    Run(10);
    EXPECT_TRUE(wasAwaited);
    test.wantsPictures = false;
    Run(1);
    EXPECT_FALSE(wasAwaited) << "it may not have waited";
    test.wantsPictures = true;
    Run(1);
    EXPECT_FALSE(holds());
    press(0);
    press(1);
    EXPECT_TRUE(holds());
    EXPECT_THAT(log, IsEmpty());
}

TEST_F(Worn, AWornStickWalksAndStandsStillWhenNobodyTouchesIt) {
    for (const std::string kind : {"valve/index_controller", "microsoft/motion_controller"}) {
        SCOPED_TRACE(kind);
        test.kind = kind;
        const bool feelsThumb = kind == "valve/index_controller";
        const auto walks = [&](float push, bool isTouched) {
            test.hands[0] = {.values = {{"thumbstick/touch", isTouched ? 1.0f : 0.0f}}, .stickY = push};
            Run(1);
            float speed = 0;
            game.Do([&] { speed = input->Stick(Side::Left).y; });
            return speed;
        };
        test.hasMenu = true;
        test.hands[0].stickY = 0.3f;
        Run(10);
        test.hasMenu = false;
        Run(10);
        EXPECT_EQ(walks(0.3f, false), feelsThumb ? 0 : 0.3f);
        EXPECT_EQ(walks(0.3f, true), 0.3f);
        EXPECT_EQ(walks(1, false), 1) << "a glove";
        EXPECT_EQ(walks(0.3f, false), feelsThumb ? 0 : 0.3f);
    }
}

TEST_F(Worn, WhatIsLostIsFoundAgain) {
    Run(10);
    test.hands[0].values = {{"trigger/value", 1.0f}};
    Run(1);
    game.Do([] { EXPECT_TRUE(input->Get(Key::LeftTrigger).isHeld); });
    test.isThere = false;
    Run(10);
    EXPECT_FALSE(wasAwaited);
    EXPECT_THAT(log, ElementsAre(testing::HasSubstr("The headset was lost")));
    game.Do([] {
        EXPECT_FALSE(input->Get(Key::LeftTrigger).isHeld);
        EXPECT_FALSE(input->Pose(BodyPart::Head).isTracked);
        EXPECT_EQ(input->headset.runtime, "");
        input->Vibrate(Side::Left, 1, 1);
    });
    const int shown = test.shownFrames;
    test.isThere = true;
    Run(10);
    EXPECT_TRUE(wasAwaited);
    EXPECT_GT(test.shownFrames, shown + 5);
    test.hands[0].values.clear();
    Run(1);
    test.hands[0].values = {{"trigger/value", 1.0f}};
    Run(1);
    game.Do([] { EXPECT_TRUE(input->Get(Key::LeftTrigger).isHeld); });
}

TEST_F(Worn, WhoLeavesIsNotCalledBack) {
    Run(10);
    test.wantsExit = true;
    Run(10);
    test.wantsExit = false;
    const int shown = test.shownFrames;
    Run(10);
    EXPECT_FALSE(wasAwaited);
    EXPECT_EQ(test.shownFrames, shown);
}

TEST_F(Worn, WithoutAFloorTheHeadIsAtStandingHeight) {
    game.Do([&] { input->sources.clear(); });
    device.reset();
    test.hasFloor = false;
    device = std::make_shared<HeadsetDevice>();
    game.Do([&] { input->sources = {device}; });
    Run(10);
    game.Do([] { EXPECT_TRUE(IsNear(input->Pose(BodyPart::Head).position, {0, 1.6f, 0})); });
}

TEST(HeadsetDevice, SaysWhyThereIsNoneAndFindsItOnceItIsPluggedIn) {
    if (!std::getenv("DISPLAY"))
        GTEST_SKIP();
    setenv("XR_RUNTIME_JSON", "/there/is/none.json", true);
    EXPECT_NE(HeadsetDevice().Problem(), "");
    setenv("XR_RUNTIME_JSON", TEST_RUNTIME, true);
    TestRuntime::Get() = {};
    TestRuntime::Get().isThere = false;
    HeadsetDevice device;
    EXPECT_NE(device.Problem(), "") << "there is software for one";
    EXPECT_FALSE(device.Seek());
    TestRuntime::Get().isThere = true;
    TestGame().Do([&] { EXPECT_FALSE(device.AwaitFrame()) << "nobody has asked for it"; });
    EXPECT_TRUE(device.Seek());
    EXPECT_EQ(device.Problem(), "");
}

}  // namespace
