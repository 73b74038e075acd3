/*
 * Plays a `TestGame` by script and checks what `Input` makes of it. Typically a test gives orders
 * to a `ScriptedInput` among the input's sources, lets frames pass with `Step` or `Run`, and then
 * looks at the outcome inside `game.Do`. A frame lasts a ninetieth of a second, on which the
 * expected counts rest.
 */
#include "engine/input/Input.h"

#include <gmock/gmock.h>

#include "engine/input/Classes.h"
#include "engine/input/ScriptedInput.h"
#include "engine/input/TrackedPart.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/testing/TestGame.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

namespace {

class Played : public testing::Test {
protected:
    Played() {
        // `Input` reads its actions once, in its constructor, so the file has to be there before
        // that.
        game.Write("input.json", R"({
            "Horizontal": { "A": -1, "D": 1, "RightStickLeft": -1, "RightStickRight": 1 },
            "Fire": { "MouseLeft": 1, "RightTrigger": 1 }
        })");
        game.Do([&] { input->sources = {player}; });
    }

    /// What became of it in the next frame: "down", "held", "up", several or none of them.
    template <class Name>
    std::string Next(Name name) {
        // Every call lets a frame pass, so two calls in a row look at different frames.
        game.Step();
        std::string state;
        game.Do([&] {
            const KeyState& key = input->Get(name);
            state = std::string(key.wentDown ? "down " : "") + (key.isHeld ? "held " : "") +
                    (key.wentUp ? "up " : "");
        });
        return state;
    }
    template <class Name>
    float Value(Name name) {
        float value = 0;
        game.Do([&] { value = input->Get(name).value; });
        return value;
    }

    TestGame game;
    std::shared_ptr<ScriptedInput> player = std::make_shared<ScriptedInput>();
};

TEST_F(Played, KeysGoDownAndUp) {
    EXPECT_EQ(Next(Key::E), "");
    // 0.03 seconds are 2.7 frames, and the key is held in each frame that they reach into: three.
    player->Do({.seconds = 0.03f, .hold = {Key::E}});
    EXPECT_EQ(Next(Key::E), "down held ");
    EXPECT_EQ(Next(Key::E), "held ");
    EXPECT_EQ(Next(Key::E), "held ");
    EXPECT_EQ(Next(Key::E), "up ");
    EXPECT_EQ(Next(Key::E), "");
}

TEST_F(Played, TriggersThatTrembleArePressedOnce) {
    KeyState trigger;
    // Pressed at 0.52, the trigger is let go only below 0.4, so 0.48 and 0.45 still count as held.
    for (const float value : {0.3f, 0.52f, 0.48f, 0.51f, 0.45f}) {
        trigger.Set(value);
        EXPECT_EQ(trigger.isHeld, value != 0.3f) << value;
    }
    // Clears the press at 0.52, or `wentDown` would still be set below.
    trigger.BeginFrame();
    trigger.Set(0.51f);
    EXPECT_FALSE(trigger.wentDown || trigger.wentUp);
    trigger.Set(0.3f);
    EXPECT_TRUE(trigger.wentUp && !trigger.isHeld);
}

TEST_F(Played, ActionsFollowAllTheirKeys) {
    player->Do({.seconds = 1, .hold = {Key::MouseLeft}});
    EXPECT_EQ(Next("Fire"), "down held ");
    // A second finger changes nothing.
    player->Do({.seconds = 0.02f, .hold = {Key::RightTrigger}});
    EXPECT_EQ(Next("Fire"), "held ");
    game.Run(0.1f);
    EXPECT_EQ(Next("Fire"), "held ");
    game.Run(1);
    EXPECT_EQ(Next("Fire"), "");

    // A quarter push times the weight of -1 gives -0.25: a value, but too little to be held.
    player->Do({.seconds = 1, .hold = {Key::RightStickLeft}, .pressure = 0.25f});
    EXPECT_EQ(Next("Horizontal"), "");
    EXPECT_FLOAT_EQ(Value("Horizontal"), -0.25f);
    player->Do({.seconds = 1, .hold = {Key::A}});
    EXPECT_EQ(Next("Horizontal"), "down held ");
    EXPECT_FLOAT_EQ(Value("Horizontal"), -1) << "both together are no faster";
    // All three orders overlap: -1 for A, -0.25 for the stick and 1 for D add up to -0.25.
    // Limiting the first two to -1 before adding D would give 0.
    player->Do({.seconds = 1, .hold = {Key::D}});
    game.Step();
    EXPECT_FLOAT_EQ(Value("Horizontal"), -0.25f) << "left and right cancel out";

    game.Do([] { EXPECT_THROW(input->Get("Fier"), std::invalid_argument); });
}

TEST(Actions, NameTheirMistakes) {
    TestGame game;
    game.Write("input.json", R"({ "Jump": { "Spcae": 1, "Space": "yes", "J": 1 }, "Duck": "C" })");
    game.Do([] {
        // Takes the place of a source. `Set` tells the actions at once, so no frame has to pass.
        input->Set(Key::J, 1);
        EXPECT_TRUE(input->Get("Jump").isHeld) << "the rest is kept";
    });
    EXPECT_THAT(game.TakeErrors(), testing::UnorderedElementsAre(HasSubstr("Duck"), HasSubstr("\"Spcae\""),
                                                                 HasSubstr("Space needs")));
}

TEST_F(Played, KeysOnlyTypeWhileATextIsEdited) {
    player->Do({.seconds = 1, .hold = {Key::W, Key::MouseLeft}});
    game.Step();
    game.Do([] { input->isTyping = true; });
    player->Do({.hold = {Key::R}, .type = "r"});
    // This is the first frame of typing, in which W is released. The script goes on holding W, but
    // the next frame shows neither a press nor another release.
    EXPECT_EQ(Next(Key::R), "");
    EXPECT_EQ(Next(Key::W), "") << "held since before";
    EXPECT_EQ(Next(Key::MouseLeft), "held ");
    player->Do({.type = "ünter"});
    game.Step();
    game.Do([] {
        ASSERT_THAT(input->strokes, SizeIs(1));
        EXPECT_EQ(input->strokes[0].text, "ünter");
    });
    game.Step();
    game.Do([] { EXPECT_THAT(input->strokes, SizeIs(0)); });
}

TEST(Input, DoesWhatAFileSays) {
    TestGame game;
    std::shared_ptr<ScriptedInput> player;
    game.Do([&] {
        player = std::make_shared<ScriptedInput>(R"([
            { "at": 1, "seconds": 1, "hold": ["W", "LeftShift"] },
            { "at": 0.5, "seconds": 1, "moveMouse": [90, -45] },
            { "at": 2.5, "jump": true, "hold": ["Jupm"] }
        ])",
                                                 "tour.json");
        input->sources = {player};
    });
    EXPECT_THAT(game.TakeErrors(), ElementsAre(testing::AllOf(HasSubstr("tour.json"), HasSubstr("Jupm"))));
    int held = 0;
    Vector2 moved;
    // Three seconds, enough for all orders. W and LeftShift are held for one of them, which makes
    // 90 frames. The motion starts from zero in each frame, so it has to be added up.
    for (int frame = 0; frame < 3 * 90; ++frame) {
        game.Step();
        game.Do([&] {
            held += input->Get(Key::W).isHeld && input->Get(Key::LeftShift).isHeld;
            moved += input->mouse.motion;
        });
    }
    EXPECT_EQ(held, 90);
    EXPECT_NEAR(moved.x, 90, 0.01);
    EXPECT_NEAR(moved.y, -45, 0.01);
    EXPECT_TRUE(player->IsDone());
}

TEST(Input, MovesWhatIsTracked) {
    ClassList classes;
    AddInputClasses(classes);
    TestGame game(classes);
    auto player = std::make_shared<ScriptedInput>();
    game.Do([&] {
        input->sources = {player};
        const Ref<SceneObject> room = CreateEmpty("Room", {.position = Vector3{10, 0, 0}});
        room->transform.SetLocalScale(Vector3::One * 2);
        for (const char* name : {"Hand", "Other hand"})
            CreateEmpty(name, {.parent = room, .position = Vector3{0, 5, 0}});
        room->FindChild("Hand")->Add<TrackedPart>()->part = BodyPart::RightHand;
        room->FindChild("Other hand")->Add<TrackedPart>()->part = BodyPart::LeftHand;
        // The room's scale of 2 and its place apply to the pose: (0, 1, 2) becomes (10 + 0, 2, 4).
        // The turn by 90 degrees about y points forward to the right. The left hand gets no pose
        // and stays where it was created.
        player->Do({.place = {{BodyPart::RightHand, {0, 1, 2}, Quaternion::Euler(0, 90, 0)}}});
    });
    game.Step();
    game.Do([&] {
        const Transform& hand = FindByName("Hand")->transform;
        EXPECT_TRUE(IsNear(hand.Position(), {10, 2, 4}));
        EXPECT_TRUE(IsNear(hand.Forward(), Vector3::Right));
        EXPECT_TRUE(IsNear(FindByName("Other hand")->transform.Position(), {0, 5, 0})) << "not tracked";
    });
}

TEST_F(Played, HandsFeelClips) {
    game.Do([] {
        std::vector<std::uint8_t> clip(11);
        // At 320 strengths a second a frame advances by 3.56 of them, so the slices start at 0, 3,
        // 7 and 10, and the last is cut off at 11. The strong ones fall into the first and last
        // slice; the silent slices between are still sent, as 0. Later frames of the run send
        // nothing.
        clip[0] = clip[10] = 255;
        input->Vibrate(Side::Right, clip);
    });
    game.Run(0.2f);
    std::vector<float> strengths;
    for (const ScriptedInput::Felt& felt : player->felt) {
        EXPECT_EQ(felt.side, Side::Right);
        strengths.push_back(felt.strength);
    }
    // The frames cover three, four, three and one of them.
    EXPECT_THAT(strengths, ElementsAre(1, 0, 0, 1));
}

}  // namespace
