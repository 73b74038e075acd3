/*
 * Checks what a frame promises: the order of its phases, the number of physics steps, what runs in
 * a pause, and that two games share nothing. The probes write a word into the story of the current
 * game from their hooks and phases, and the tests compare the story with what they expect. Web
 * calls and tweens are checked by stepping a game until they have had time to end.
 */
#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/Web.h"
#include "engine/data/Preferences.h"
#include "engine/objects/Create.h"
#include "engine/testing/TestGame.h"
#include "engine/time/Routine.h"
#include "engine/time/Tween.h"

using testing::ElementsAre;

namespace {

// One list for each game, so every test starts with an empty one.
PerGame<std::vector<std::string>> story;

class Clockwork : public Component {
public:
    static void Describe(ClassOf<Clockwork>& it) { it.RunsWhilePaused(); }
    static inline Instance<Clockwork> instance;

    // Both parameters are taken by value, so they live in the routine itself and outlast the call
    // that started it.
    Routine Wait(auto wait, std::string what) {
        co_await wait;
        story->push_back(what);
    }
    void Call() { story->push_back("delay"); }

protected:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override {
        // The delay and the first routine come due in the next frame, the second routine still at
        // the end of this one.
        Delay(0, &Clockwork::Call);
        Start(Wait(NextFrame(), "routine"));
        Start(Wait(EndOfFrame(), "end of frame"));
    }
    void OnPhysicsStep() override { story->push_back("physics step"); }
    void OnFrame() override { story->push_back("frame"); }
    void OnLateFrame() override { story->push_back("late frame"); }
    void OnDestroyed() override { story->push_back("destroyed"); }
};

class Recorder : public System {
public:
    void Receive() override { story->push_back("receive"); }
    void StepPhysics() override { story->push_back("physics"); }
    void Animate() override { story->push_back("animate"); }
    void ReadPoses() override { story->push_back("poses"); }
    void SolveLimbs() override { story->push_back("limbs"); }
    void Present() override { story->push_back("present"); }
    void Send() override { story->push_back("send"); }
};

// Exists in a game only once a test has written *recorder inside Do; from then on it is one of
// that game's systems.
PerGame<Recorder> recorder;

TEST(Game, AFrameHasItsOrder) {
    TestGame game;
    game.Do([] { CreateEmpty("A")->Add<Clockwork>(); });
    // Gives A its first frame, so that its start doesn't mix with what is tested.
    game.Step(0.001f);
    game.Do([] {
        *recorder;
        story->clear();
        // One object goes and another comes before the same step, so a single frame shows both a
        // first frame and a destruction.
        Clockwork::instance->object.Destroy();
        CreateEmpty("B")->Add<Clockwork>();
    });
    // With the 0.001 s from before this makes 0.021 s, enough for one physics step of 0.02. The
    // 0.001 s left over and the next short frame make 0.002, so that frame has none.
    game.Step(0.02f);
    game.Do([] {
        EXPECT_THAT(*story,
                    ElementsAre("receive", "physics step", "physics", "frame", "animate", "poses", "limbs",
                                "late frame", "present", "end of frame", "destroyed", "send"));
        story->clear();
    });
    game.Step(0.001f);
    game.Do([] {
        EXPECT_THAT(*story, ElementsAre("receive", "frame", "delay", "routine", "animate", "poses", "limbs",
                                        "late frame", "present", "send"));
    });
}

class Sign : public Component {
public:
    static void Describe(ClassOf<Sign>&) {}

private:
    void OnFirstFrame() override { story->push_back("sign filled"); }
};

class Opener : public Component {
public:
    static void Describe(ClassOf<Opener>&) {}

private:
    // Creates the sign after the usual round of first frames is over, so the sign depends on the
    // later one, just before animation.
    void OnFrame() override {
        if (!object.FindChild("Sign"))
            CreateEmpty("Sign", {.parent = object})->Add<Sign>();
        story->push_back("opened");
    }
};

TEST(Game, WhatAFrameBringsIsFilledBeforeItIsDrawn) {
    TestGame game;
    game.Do([] {
        *recorder;
        CreateEmpty("Page")->Add<Opener>();
    });
    game.Step(0.001f);
    game.Do([] {
        EXPECT_THAT(*story, ElementsAre("receive", "opened", "sign filled", "animate", "poses", "limbs", "present",
                                        "send"));
    });
}

TEST(Game, PhysicsTakesEvenStepsAndAHitchIsCutShort) {
    // The expected steps are game time divided by 0.02 s: 90 frames of 1/90 s make 1 second and 50
    // steps, half the scale 25, a scale of zero none. The single frame of 3 seconds is cut to 0.1
    // and so gives 5.
    const struct {
        int frames;
        float seconds, scale;
        int steps;
    } cases[] = {{90, 1 / 90.0f, 1, 50}, {90, 1 / 90.0f, 0.5f, 25}, {1, 3, 1, 5}, {50, 0.02f, 1, 50}, {9, 0.1f, 0, 0}};
    for (const auto& it : cases) {
        TestGame game;
        game.Do([] { *recorder; });
        game.Get().clock.scale = it.scale;
        for (int i = 0; i < it.frames; ++i)
            game.Step(it.seconds);
        game.Do([&] { EXPECT_EQ(std::ranges::count(*story, "physics"), it.steps) << it.frames << " frames"; });
    }
}

TEST(Game, SomeClassesStepWhileTheGameIsPaused) {
    TestGame game;
    game.Do([] { CreateEmpty("A")->Add<Clockwork>(); });
    game.Get().clock.scale = 0;
    game.Run(0.5f);
    game.Do([] {
        // Half a second holds 25 physics steps of 0.02 s and 45 frames of 1/90 s. The delay waits
        // in game time, which stands still.
        EXPECT_EQ(std::ranges::count(*story, "physics step"), 25);
        EXPECT_EQ(std::ranges::count(*story, "frame"), 45);
        EXPECT_EQ(std::ranges::count(*story, "delay"), 0);
    });
}

TEST(Game, EachHasItsOwnVariablesAndPreferences) {
    static PerGame<int> count{5};
    TestGame one, two;
    one.Do([&] {
        ++*count;
        CreateEmpty("A")->Add<Clockwork>();
        one.Get().preferences.SetInt("rank", 3);
        // The turn of the second game lies inside that of the first. Afterwards the first is
        // current again, so its count is 6 and not 5.
        two.Do([&] {
            EXPECT_EQ(*count, 5);
            EXPECT_FALSE(Clockwork::instance);
            EXPECT_FALSE(two.Get().preferences.Has("rank"));
        });
        EXPECT_EQ(*count, 6);
        EXPECT_TRUE(Clockwork::instance);
        Clockwork::instance->object.Destroy();
        // Gone at once, though the object itself is not freed until the end of a frame.
        EXPECT_FALSE(Clockwork::instance);
    });
    EXPECT_EQ(Game::Current(), nullptr);
}

TEST(Game, ARoutineCanWaitForTheWeb) {
    TestGame game;
    std::string error;
    game.Do([&] {
        // Takes the string as a parameter and captures nothing: captures would lie in the lambda,
        // which is gone when the routine goes on.
        const auto ask = [](std::string& error) -> Routine {
            const WebCall call = Web().Send({.address = "http://127.0.0.1:1/"});
            co_await call;
            error = call.Reply().error;
        };
        CreateEmpty("A")->Add<Clockwork>()->Start(ask(error));
    });
    // The answer comes in real time, so the loop sleeps between steps and gives up after about 5
    // seconds.
    for (int i = 0; i < 500 && error.empty(); ++i) {
        game.Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_NE(error, "");
}

TEST(Tween, RunsToItsEndUnlessReplacedOrOrphaned) {
    TestGame game;
    std::vector<float> heights;
    int ends = 0, orphans = 0;
    game.Do([&] {
        const Ref<SceneObject> lift = CreateEmpty("Lift"), gone = CreateEmpty("Gone");
        const auto count = [&] { ++ends; };
        // Replaced at once by the next one, which has the same object and name. Neither its steps
        // nor its end may be called, so ends stays at 1.
        Tween<float>(*lift, "rise", 0, -100, 1, Ease::In, [&](float, float) { FAIL(); }, count);
        // Four steps of 0.01 s reach the shares 0.25, 0.5, 0.75 and 1. Ease::Out gives 8 * (1 - (1
        // - share)^3), so 4.625, 7, 7.875 and 8.
        Tween<Vector3>(*lift, "rise", {}, {0, 8, 0}, 0.04f, Ease::Out,
                       [&](Vector3 value, float) { heights.push_back(value.y); }, count);
        Tween<float>(*gone, "rise", 0, 1, 1, Ease::In, [&](float, float) { ++orphans; });
        // Switching an object off does not stop its tween; destroying one does.
        lift->SetActive(false);
        gone->DestroyAfter(0);
    });
    // Two steps more than needed, which would show in the heights if the tween ran on.
    for (int i = 0; i < 6; ++i)
        game.Step(0.01f);
    EXPECT_THAT(heights, ElementsAre(testing::FloatNear(4.625f, 1e-3f), 7, testing::FloatNear(7.875f, 1e-3f), 8));
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(orphans, 0);
}

}  // namespace
