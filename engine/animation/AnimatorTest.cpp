/*
 * Builds a small creature model in memory, gives it a moves file for each test and steps a test
 * game by hand to check states, bone heights and the calls that clips make. Most tests go through
 * Make, which writes the moves, creates the creature from its template and keeps references to its
 * parts. Time then goes on through game.Step or game.Run. The expected numbers follow from the key
 * frames in Creature and the times in Patrol and Guard, so a change there shifts results further
 * down.
 */
#include "engine/animation/Animator.h"

#include <gmock/gmock.h>

#include "engine/animation/BoneAttachment.h"
#include "engine/animation/Classes.h"
#include "engine/animation/Skeleton.h"
#include "engine/content/Templates.h"
#include "engine/models/TestModel.h"
#include "engine/objects/Create.h"
#include "engine/testing/TestGame.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// Notes what the clips of its object call, and may answer.
class Fighter : public Component {
public:
    // The names given here are what "call" in the moves refers to; a method not listed could not
    // be found by its name.
    static void Describe(ClassOf<Fighter>& it) {
        it.Method("Step", &Fighter::Step);
        it.Method("Strike", &Fighter::Strike);
        it.Method("Rest", &Fighter::Rest);
    }

    // Letters, numbers and dots in the order the calls came, so one string comparison checks both
    // count and order.
    std::string calls;
    std::function<void()> answer;

private:
    // The call is written down before the answer runs, so the answer already sees it in calls.
    // Nothing of the object is touched afterwards, since the answer may have destroyed it.
    void Note(const std::string& call) {
        calls += call;
        if (answer)
            answer();
    }
    void Step(const std::string& foot) { Note(foot); }
    void Strike(int damage) { Note(std::to_string(damage)); }
    void Rest() { Note("."); }
};

/// A body with an arm. It moves up in "walk" (0.5 s), the arm in "attack" (1 s); "march" goes ahead and
/// turns.
std::string Creature() {
    // Bones are numbered in the order they are added: body 0, arm 1, hand 2. Tests use these
    // numbers directly. At rest the hand is at height 2, one above the arm, which is one above the
    // body.
    TestModel model;
    const int body = model.Bone("body", -1, {0, 0, 0});
    const int arm = model.Bone("arm", body, {0, 1, 0});
    model.Bone("hand", arm, {0, 1, 0});
    const int face = model.Bone("face", -1, {0, 0, 0});
    // The face node needs a mesh with named shapes, or the "weights" of "attack" would have
    // nothing to change. They come in pairs for each key: angry goes from 0 to 1 while asleep
    // stays 0.
    model.description["nodes"][static_cast<std::size_t>(face)]["mesh"] = 0;
    model.description["meshes"] = {{{"extras", {{"targetNames", {"angry", "asleep"}}}}}};
    model.Move("walk", body, "translation", {0, 0.5f}, {0, 0, 0, 0, 1, 0});
    model.Move("attack", arm, "translation", {0, 1}, {0, 1, 0, 0, 3, 0});
    model.Move("attack", face, "weights", {0, 1}, {0, 0, 1, 0});
    // The sine and cosine of 45 degrees, which as a quaternion make a turn of 90 degrees about the
    // y axis.
    const float half = std::sqrt(0.5f);
    model.Move("march", body, "translation", {0, 1}, {0, 0, 0, 0, 0.5f, 2});
    model.Move("march", body, "rotation", {0, 1}, {0, 0, 0, 1, 0, -half, 0, half});
    return model.Bytes();
}

/// Walks four rounds, attacks, rests, and does it all again.
constexpr const char* Patrol = R"({
    "layers": [{
        "states": [{ "name": "Walk", "clip": "walk", "loops": true }, { "name": "Attack", "clip": "attack" },
                   { "name": "Back", "clip": "walk", "speed": -1 }],
        "transitions": [{ "from": "Walk", "to": "Attack", "after": 4, "seconds": 0.2 },
                        { "from": "Attack", "to": "Back", "after": 0.9, "seconds": 0.3 },
                        { "from": "Back", "to": "Walk", "seconds": 0 }]
    }],
    "events": [{ "clip": "walk", "at": 0, "call": "Step", "value": "l" },
               { "clip": "walk", "at": 0.25, "call": "Step", "value": "r" },
               { "clip": "attack", "at": 0.95, "call": "Strike", "value": 7 },
               { "clip": "attack", "at": 1, "call": "Rest" }]
})";

// The first layer moves the whole body and the second just the arm. A transition without "from" is
// not bound to one state, so "Dead" can be reached from "Idle" too. "Attack" goes back to "Free"
// without a condition, once its clip is over.
constexpr const char* Guard = R"({
    "parameters": [{ "name": "Speed" }, { "name": "Weapon Type", "kind": "Int" }, { "name": "Idle Active", "kind": "Bool", "value": 1 },
                   { "name": "Attack", "kind": "Trigger" }],
    "layers": [
        { "states": [{ "name": "Idle" }, { "name": "Walk", "clip": "walk", "loops": true, "speedBy": "Speed" }, { "name": "Dead" }],
          "transitions": [{ "to": "Dead", "when": ["Weapon Type = 3"], "seconds": 0 },
                          { "from": "Idle", "to": "Walk", "when": ["Speed > 0.5", "not Idle Active"], "seconds": 0 },
                          { "from": "Walk", "to": "Idle", "when": ["Speed < 0.5"], "seconds": 0 }] },
        { "bones": ["arm"],
          "states": [{ "name": "Free" }, { "name": "Attack", "clip": "attack" }],
          "transitions": [{ "from": "Free", "to": "Attack", "when": ["Attack"], "seconds": 0 },
                          { "from": "Attack", "to": "Free", "seconds": 0.5 }] }]
})";

class AnimatorTest : public testing::Test {
protected:
    // The moves are not written yet, as each test brings its own; Make has to add them before the
    // template is first used.
    AnimatorTest() : game(Classes()) {
        game.Write("models/creature.glb", Creature());
        game.Write("templates/Creature.json", R"({"components": {
            "Skeleton": {"model": "creature"}, "Animator": {"moves": "creature"}, "Fighter": {}}})");
    }

    static ClassList Classes() {
        ClassList classes;
        AddAnimationClasses(classes);
        classes.Add<Fighter>();
        return classes;
    }

    // The moves must be written before the template is asked for, because loading the template
    // reads them. Calling it again replaces the references but leaves the former creature in the
    // game, so loops destroy that one first.
    void Make(const std::string& moves) {
        game.Write("models/creature.moves.json", moves);
        game.Do([&] {
            creature = Create(*Template("Creature"));
            animator = creature->Get<Animator>();
            fighter = creature->Get<Fighter>();
            skeleton = creature->Get<Skeleton>();
        });
    }
    // The height includes what the parents add: with the body at 0.5 and the arm 1.5 above it, the
    // hand is at 3.
    float HeightOf(const char* bone) {
        float height = 0;
        game.Do([&] { height = skeleton->Position(skeleton->Find(bone)).y; });
        return height;
    }

    TestGame game;
    Ref<SceneObject> creature;
    Ref<Animator> animator;
    Ref<Fighter> fighter;
    Ref<Skeleton> skeleton;
};

// One round takes 3.4 s: 2 s of walking, 0.9 s of attack until the transition, and 0.5 s of
// walking backwards. The fifth "l" falls on the 2 s mark itself, and the fade of 0.2 s ends before
// the next "r". The strike at 0.95 s and the rest at 1 s come while the attack fades out.
// Backwards, "r" comes before "l".
TEST_F(AnimatorTest, EveryEventHappensOnceAtAnyFrameRate) {
    // While one state fades out, what is due in it still happens.
    const std::string round =
        "lrlrlrlrl"
        "7.rl";
    // The lengths are chosen so that events fall inside frames as well as on their edges, and a
    // frame of 0.1 s may hold several things that happen.
    for (const float frame : {0.1f, 0.0999f, 1 / 13.0f, 1 / 30.0f, 1 / 90.0f, 1 / 1000.0f}) {
        Make(Patrol);
        for (int i = 0; i < static_cast<int>(8 / frame); i++)
            game.Step(frame);
        // Two rounds take 6.8 s. The 1.2 s left hold steps at 0, 0.25, 0.5, 0.75 and 1 s, hence
        // "lrlrl".
        EXPECT_EQ(fighter->calls, round + round + "lrlrl") << "frames of " << frame << " s";
        game.Do([&] { creature->Destroy(); });
    }
}

TEST_F(AnimatorTest, EventsMayDoAnythingToTheirAnimator) {
    const struct {
        const char* what;
        std::function<void()> answer;
        const char* calls;
    } cases[] = {
        {"switch it off", [&] { animator->SetEnabled(false); }, "l"},
        {"hide it", [&] { creature->SetActive(false); }, "l"},
        {"destroy it", [&] { creature->Destroy(); }, "l"},
        {"play something else",
         [&] {
             // Without this check the strike would start the attack again from its middle, and "."
             // would never come.
             if (fighter->calls == "l")
                 animator->Play("attack", 0.5f);
         },
         "l7."},
        {"stop time", [&] { animator->speed = 0; }, "l"},
        {"turn back", [&] { animator->speed = fighter->calls.size() % 2 ? 1.0f : -1.0f; }, "lrlr"},
        {"fail", [] { throw std::runtime_error("tripped"); }, "lrlr"},
    };
    for (const auto& [what, answer, calls] : cases) {
        Make(Patrol);
        std::string heard;
        // The calls are copied out while the fighter still exists, as one of the answers destroys
        // it.
        fighter->answer = [&] {
            heard = fighter->calls;
            answer();
        };
        // In 0.9 s the steps fall at 0, 0.25, 0.5 and 0.75 s. Turning back gives the same "lrlr":
        // from 0.25 s the clip runs back to 0, then ahead again, and the event it turned at is not
        // called twice.
        for (int i = 0; i < 9; i++)
            game.Step(0.1f);
        EXPECT_EQ(heard, calls) << what;
        for (const std::string& error : game.TakeErrors())
            EXPECT_THAT(error, HasSubstr("tripped"));
        // The reference is empty after the answer that destroys the creature; in the other cases
        // it must go before the next Make.
        game.Do([&] {
            if (creature)
                creature->Destroy();
        });
    }
}

TEST_F(AnimatorTest, ParametersLeadFromStateToState) {
    Make(Guard);
    const auto expect = [&](const char* legs, const char* arms) {
        game.Step();
        EXPECT_EQ(animator->State(), legs);
        EXPECT_EQ(animator->State(1), arms);
    };
    const auto set = [&](const char* parameter, const Value& value) {
        game.Do([&] { animator->Set(parameter, value); });
    };
    set("Speed", 2.0f);
    // Speed is high enough, but "Idle Active" starts as 1, and all conditions of a transition must
    // hold.
    expect("Idle", "Free");
    set("Idle Active", false);
    expect("Walk", "Free");
    // Sent by name, as a caller would that does not know the class Animator.
    game.Do([&] { creature->Send("Trigger", "Attack"); });
    expect("Walk", "Attack");
    EXPECT_EQ(animator->Get("Attack"), Value(false)) << "it is used up";
    set("Attack", true);
    // The layer is still in "Attack", and the transition that uses the trigger up starts from
    // "Free". So it stays set, and would start a second attack if it were not reset below.
    expect("Walk", "Attack");
    EXPECT_EQ(animator->Get("Attack"), Value(true)) << "it waits";
    game.Do([&] { animator->ResetTrigger("Attack"); });
    game.Run(1);
    expect("Walk", "Free");
    set("Speed", 0);
    expect("Idle", "Free");
    set("Weapon Type", 3.7f);
    // An Int parameter drops the fraction: 3.7 becomes 3, which meets "Weapon Type = 3".
    expect("Dead", "Free");
    EXPECT_EQ(animator->Get("Weapon Type"), Value(3));
    EXPECT_EQ(animator->Get("Speed"), Value(0.0f));

    set("Jumping", true);
    // Setting an unknown parameter throws nothing, while a value of the wrong kind for a known one
    // does.
    EXPECT_TRUE(animator->Get("Jumping").IsNone());
    EXPECT_THROW(set("Speed", "fast"), std::invalid_argument);
}

// After 0.25 s the walk has lifted the body by half of its 1, and the attack has brought the arm
// from 1 to 1.5.
TEST_F(AnimatorTest, LayersMoveTheirBonesAndStatesBlend) {
    Make(Guard);
    game.Do([&] {
        animator->Set("Idle Active", false);
        animator->Set("Speed", 1.0f);
        animator->Trigger("Attack");
    });
    for (int i = 0; i < 5; i++)
        game.Step(0.05f);
    // The body from the walk, the arm from the attack.
    EXPECT_NEAR(HeightOf("body"), 0.5f, 1e-4f);
    EXPECT_NEAR(HeightOf("hand"), 0.5f + 1.5f + 1, 1e-4f);
    // Half of the way back: the arm at 3, held up by the attack, and at 1, as the legs have it.
    for (int i = 0; i < 20; i++)
        game.Step(0.05f);
    // At 1.25 s the attack has been over for 0.25 s of the 0.5 s fade, so 3 and 1 mix to 2. Taking
    // the body's height away leaves out the walk, which still goes on.
    EXPECT_NEAR(HeightOf("arm") - HeightOf("body"), 2, 0.01f);
}

TEST_F(AnimatorTest, AClipFadesIntoRest) {
    Make(Guard);
    game.Do([&] {
        animator->Set("Idle Active", false);
        animator->Set("Speed", 1.0f);
    });
    for (int i = 0; i < 5; i++)
        game.Step(0.05f);
    // Speed 0.5 slows the walk to half but does not fall below the limit that leads to "Idle", and
    // "Idle Active" keeps the layer from walking again. So just the call to Play starts the fade.
    game.Do([&] {
        animator->Set("Idle Active", true);
        animator->Set("Speed", 0.5f);
        animator->Play("Idle", 0, 0.4f);
    });
    // In 0.2 s the walk goes on by 0.1 s, from 0.25 to 0.35 s, where the body is at 0.7; half of
    // that is 0.35. Reading the height in each frame shows that the blend does not pile up on the
    // pose of the frame before.
    for (int i = 0; i < 4; i++) {
        game.Step(0.05f);
        HeightOf("body");
    }
    // Half of what the walk, which goes on, has lifted it by.
    EXPECT_NEAR(HeightOf("body"), 0.35f, 0.01f);
}

TEST_F(AnimatorTest, ClipsPlayByName) {
    Make(Patrol);
    game.Do([&] {
        // This is the clip "attack", not the state "Attack" of Patrol, so no transition leads on
        // to "Back" and the last pose holds. From half of the clip, 0.1 s leads to 0.6 s, where
        // the arm is at 1 + 0.6 * 2 = 2.2.
        EXPECT_TRUE(animator->Play("attack", 0.5f));
        EXPECT_FALSE(animator->Play("dance"));
    });
    EXPECT_EQ(animator->State(), "attack");
    game.Step(0.1f);
    EXPECT_NEAR(HeightOf("arm"), 2.2f, 1e-4f);
    game.Run(2);
    EXPECT_NEAR(HeightOf("arm"), 3, 1e-4f) << "it ends where it ends";
    // No "l" comes first, because Play replaced the walk before a frame had passed.
    EXPECT_EQ(fighter->calls, "7.");
}

// Nothing asks for a bone while the clip plays, so the pose must still be worked out before the
// animator is gone.
TEST_F(AnimatorTest, TheLastPoseStaysAlthoughNobodySawIt) {
    Make(Patrol);
    game.Do([&] { animator->Play("attack"); });
    game.Run(2);
    game.Do([&] { animator->Destroy(); });
    game.Step();
    EXPECT_NEAR(HeightOf("arm"), 3, 1e-4f);
}

TEST_F(AnimatorTest, FacesChangeWithClipsAndByName) {
    Make(Patrol);
    game.Do([&] {
        skeleton->SetShape("asleep", 1);
        animator->Play("walk");
    });
    game.Step();
    EXPECT_THAT(skeleton->Shapes(), ElementsAre(0, 1)) << "a clip without faces leaves them alone";
    // 0.3 of a clip of 1 s and a step of 0.1 s put "angry" at 0.4.
    game.Do([&] { animator->Play("attack", 0.3f); });
    game.Step(0.1f);
    EXPECT_NEAR(skeleton->Shape("angry"), 0.4f, 1e-4f);
    // The model has no such shape; setting it must not throw.
    game.Do([&] { skeleton->SetShape("happy", 1); });
}

TEST_F(AnimatorTest, WhatIsMissingOrNoNumberIsToldOnce) {
    Ref<SceneObject> lost;
    game.Do([&] {
        lost = CreateEmpty("Lost");
        lost->Add<Skeleton>()->model = {"nobody"};
        lost->Add<Animator>();
    });
    game.Run(1);
    // Two messages after a whole second, so the failure is not told again in each frame.
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("nobody"), HasSubstr("nobody")));
    Make(Guard);
    game.Do([&] { EXPECT_THROW(animator->Set("Speed", std::nanf("")), std::invalid_argument); });
}

TEST_F(AnimatorTest, ClipsThatTravelTakeTheObjectAlong) {
    Make(
        R"({"travels": "body", "layers": [{"states": [{"name": "March", "clip": "march", "loops": true}]}]})");
    // The moves name the bone that travels, but the animator's own travels is still false, so the
    // object stays where it is.
    game.Run(0.5f);
    EXPECT_EQ(creature->transform.Position(), Vector3::Zero);
    EXPECT_NEAR(HeightOf("body"), 0.25f, 1e-3f) << "heights stay in the pose";

    // Each round goes two metres ahead and turns right by a quarter: four lead back to the start.
    game.Do([&] { animator->Play("March"); });
    animator->travels = true;
    std::vector<Vector3> corners;
    // Ten steps of 0.1 s make one round of the clip and one side of the square.
    for (int side = 0; side < 4; side++) {
        for (int i = 0; i < 10; i++)
            game.Step(0.1f);
        corners.push_back(creature->transform.Position());
    }
    const Vector3 first = corners[0], second = corners[1] - corners[0];
    EXPECT_NEAR(first.Length(), 2, 0.01f);
    EXPECT_NEAR(Angle(first, second), 90, 0.5f);
    EXPECT_LT(corners[3].Length(), 0.01f);
    // What the object has travelled is taken out of the pose, or the body would run ahead of its
    // object by the same way again.
    EXPECT_LT((skeleton->Position(0) - creature->transform.Position()).Flat().Length(), 1e-4f);
}

TEST_F(AnimatorTest, BonesAreObjectsWhenAsked) {
    Make(Patrol);
    Ref<SceneObject> gun, arm;
    game.Do([&] {
        // The gun's place of 0.1 ahead is kept as its place seen from the hand. After 0.5 s the
        // arm is at 2 and the hand at 3.
        gun = CreateEmpty("Gun", {.parent = creature, .position = Vector3{0, 0, 0.1f}});
        gun->Add<BoneAttachment>()->bone = "hand";
        animator->Play("attack");
    });
    for (int i = 0; i < 5; i++)
        game.Step(0.1f);
    EXPECT_TRUE(IsNear(gun->transform.Position(), {0, 3, 0.1f}));
    EXPECT_EQ(gun->Path(), "/Creature(Clone)/body/arm/hand/Gun");

    game.Do([&] {
        // What is done to the object, the bone does too, and with it the mesh.
        arm = creature->FindChild("body/arm");
        arm->transform.SetLocalPosition({0, 7, 0});
        EXPECT_TRUE(IsNear(skeleton->Position(2), {0, 8, 0}));
        // The point given is where the hand rests in the model, so the mesh place must bring it to
        // where the hand is now.
        EXPECT_TRUE(IsNear(skeleton->MeshPlaces()[2].Point({0, 2, 0}), {0, 8, 0}));
        skeleton->SetPosition(1, {0, 9, 0});
        EXPECT_TRUE(IsNear(gun->transform.Position(), {0, 10, 0.1f}));

        const Ref<SceneObject> copy = Create(*creature);
        const Ref<Skeleton> bones = copy->Get<Skeleton>();
        EXPECT_EQ(bones->Object(2), copy->FindChild("body/arm/hand"))
            << "copies know the objects of their bones";

        arm->SetParent({});
        EXPECT_NE(skeleton->Object(1), arm);
    });
    // The attack still moves the arm bone in this step, but the object that was torn off stays at
    // 9.
    game.Step(0.1f);
    EXPECT_TRUE(IsNear(arm->transform.Position(), {0, 9, 0})) << "what was torn off is left alone";
}

TEST_F(AnimatorTest, FaultsInMovesAreReportedAsTheyAreRead) {
    const struct {
        const char* moves;
        const char* problem;
    } cases[] = {
        {R"({"layers": [{"states": [{"name": "A", "clip": "run"}]}]})", "state A: the model has no clip run"},
        {R"({"layers": [{"states": []}]})", "a layer needs states"},
        {R"({"layers": [{"bones": ["leg"], "states": [{"name": "A"}]}]})", "the model has no bone leg"},
        {R"({"layers": [{"states": [{"name": "A"}], "transitions": [{"to": "B"}]}]})",
         "transition to B: there is no such state"},
        {R"({"layers": [{"states": [{"name": "A"}], "transitions": [{"to": "A", "when": ["Speed > 1"]}]}]})",
         "there is no parameter Speed"},
        {R"({"parameters": [{"name": "Speed"}], "layers": [{"states": [{"name": "A"}], "transitions": [{"to": "A", "when": ["Speed > fast"]}]}]})",
         "fast is no number"},
        {R"({"events": [{"clip": "walk", "at": 0.7, "call": "Strike"}]})", "Strike would never be called"},
        {R"({"layers": [{"states": [{"name": "A", "clips": "walk"}]}]})", "clips"},
        {R"({"travels": "wheel"})", "the model has no bone wheel"},
        {R"({)", "line 1"},
    };
    // Each case has a game of its own, so messages do not mix. Loading the template is enough to
    // have the moves read; no creature is made. The file's name must be in the same message as the
    // problem.
    for (const auto& [moves, problem] : cases) {
        TestGame other(Classes());
        other.Write("models/creature.glb", Creature());
        other.Write("models/creature.moves.json", moves);
        other.Write("templates/Creature.json", R"({"components": {"Animator": {"moves": "creature"}}})");
        other.Do([] { Template("Creature"); });
        EXPECT_THAT(other.TakeErrors(), Contains(AllOf(HasSubstr(problem), HasSubstr("creature.moves.json"))))
            << moves;
    }
}

// A state without a clip has no length, so even a tiny move leaves the time at 0, and infinity
// says that nothing more is due.
TEST(PlayheadTest, OneThatIsOverHoldsNothingUp) {
    const StateMachine::State empty;
    Playhead head(empty, 1, 0);
    head.Move(1e-9f);
    EXPECT_EQ(head.Time(), 0);
    EXPECT_TRUE(std::isinf(head.Until()));
}

// Neither state has a clip to wait for and neither transition takes time, so A and B would follow
// each other without end within one frame.
TEST_F(AnimatorTest, TransitionsInACircleEndTheFrameOnly) {
    Make(R"({"layers": [{"states": [{"name": "A"}, {"name": "B"}],
             "transitions": [{"from": "A", "to": "B", "seconds": 0}, {"from": "B", "to": "A", "seconds": 0}]}]})");
    game.Step();
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("lead in a circle")));
}

// At this speed a single frame would hold millions of rounds of the 0.5 s clip.
TEST_F(AnimatorTest, AClipThatPlaysMuchTooFastHoldsNoFrameUp) {
    Make(R"({"layers": [{"states": [{"name": "Walk", "clip": "walk", "loops": true}]}]})");
    animator->speed = 1e9f;
    game.Step();
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("much too fast")));
}

}  // namespace
