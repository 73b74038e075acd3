/*
 * Runs the whole game with single models in it and measures where their bones are. Each test adds
 * a model, sets parameters of its animator or puts other components on it, lets game time pass and
 * then compares places. The fixture remembers just the latest skeleton and animator, so its
 * helpers speak of the figure added last. Earlier figures are not removed by it.
 */
#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/TrackedBody.h"
#include "engine/objects/Create.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ragdolls/Ragdoll.h"
#include "game/testing/WholeGame.h"

namespace {

/// The models that move, with their bones and moves as the scripts made them.
class Figures : public testing::Test {
protected:
    // Without moves no Animator is made and the field keeps its former value, so Set may follow
    // only after a figure with moves.
    void Add(const std::string& model, bool moves = true) {
        game.Do([&] {
            const Ref<SceneObject> figure = CreateEmpty(model);
            skeleton = figure->Add<Skeleton>();
            skeleton->model = {model};
            if (moves) {
                animator = figure->Add<Animator>();
                animator->moves = {model};
            }
        });
    }
    // The time runs after the change, so that the caller sees the pose that the parameter leads to
    // and not the one before.
    void Set(const std::string& parameter, const Value& value, float seconds) {
        game.Do([&] { animator->Set(parameter, value); });
        game.Run(seconds);
    }
    Vector3 PlaceOf(const std::string& bone) {
        Vector3 place;
        game.Do([&] { place = skeleton->Position(skeleton->Find(bone)); });
        return place;
    }
    // Models face along z. The muzzle has to be more than 0.15 in front of the origin, and a
    // forward z above 0.99 allows it to point about 8 degrees aside at most.
    void ExpectAhead(const std::string& muzzle) {
        EXPECT_GT(PlaceOf(muzzle).z, 0.15f);
        game.Do([&] { EXPECT_GT((skeleton->Rotation(skeleton->Find(muzzle)) * Vector3::Forward).z, 0.99f); });
    }

    WholeGame game;
    Ref<Skeleton> skeleton;
    Ref<Animator> animator;
};

TEST_F(Figures, GunsPointAhead) {
    for (const auto& [model, muzzle] :
         {std::pair{"ak6", "Muzzle"}, {"sidearm", "Muzzle"}, {"tank", "Muzzle"}, {"turret", "Muzzle.R"}}) {
        SCOPED_TRACE(model);
        Add(model, false);
        ExpectAhead(muzzle);
    }
    // The turret was the last in the list, so this still asks for its bone.
    EXPECT_GT(PlaceOf("Muzzle.R").x, 0);
    Add("droid");
    Set("Aiming", true, 1);
    ExpectAhead("Muzzle");
}

// The figure walks on the spot, so a foot on the ground has to move backwards as fast as the
// figure is meant to go.
TEST_F(Figures, TheDroidsFeetDoNotSlide) {
    for (const float speed : {1.0f, 1.5f, 3.8f}) {
        Add("droid");
        Set("Speed", speed, 1);
        std::vector<float> paces;
        for (int frame = 0; frame < 200; frame++) {
            const Vector3 before = PlaceOf("Foot.L");
            game.Step();
            const Vector3 after = PlaceOf("Foot.L");
            // Only frames that begin and end with the foot low count as standing. At 90 frames a
            // second, a step back of 0.0167 in one frame makes a pace of 1.5.
            if (std::max(before.y, after.y) < 0.105f)
                paces.push_back((before.z - after.z) * 90);
        }
        // This stops the test before the median of too short a list is taken.
        ASSERT_GT(paces.size(), 20u) << speed;
        std::ranges::sort(paces);
        // The median leaves out the few frames in which the foot lands or lifts. For 3.8 it may
        // lie between 3.42 and 4.18.
        EXPECT_NEAR(paces[paces.size() / 2], speed, speed * 0.1f);
    }
}

TEST_F(Figures, TheDeadLieDownAndStayThere) {
    for (const auto& [model, strike, head] : {std::tuple{"droid", "Shoot", "Head"},
                                              {"runner", "Attack", "head"},
                                              {"brute", "Attack", "head"},
                                              {"scorpion", "Attack", "head"}}) {
        SCOPED_TRACE(model);
        Add(model);
        Set("Speed", 1.0f, 0.5f);
        const float height = PlaceOf(head).y;
        // Only a tenth of a second passes, so death comes soon after the strike has begun.
        Set(strike, true, 0.1f);
        Set("Dead", true, 3);
        const Vector3 lying = PlaceOf(head);
        EXPECT_LT(lying.y, height / 2);
        EXPECT_GT(lying.y, 0);
        // Neither a hit nor the strike may stir the dead again.
        for (const char* disturbance : {"Hit", strike}) {
            Set(disturbance, true, 0.2f);
            EXPECT_LT(Distance(PlaceOf(head), lying), 0.001f) << disturbance;
        }
    }
}

// There is no Animator here, so that no move competes with the tracked hands.
TEST_F(Figures, TheDroidFollowsTrackedHands) {
    Add("droid", false);
    const Vector3 left{-0.3f, 1.2f, 0.3f}, right{0.4f, 1.5f, 0.3f};
    game.Do([&] {
        const Ref<TrackedBody> body = skeleton->object.Add<TrackedBody>();
        body->head = CreateEmpty("Head", {.position = Vector3{0, 1.6f, 0.1f}});
        body->leftHand = CreateEmpty("Left", {.position = left});
        body->rightHand = CreateEmpty("Right", {.position = right});
    });
    game.Run(0.5f);
    EXPECT_LT(Distance(PlaceOf("Hand.L"), left), 0.02f);
    EXPECT_LT(Distance(PlaceOf("Hand.R"), right), 0.02f);
    EXPECT_NEAR(PlaceOf("Eyes").y, 1.6f, 0.07f);
    EXPECT_NEAR(PlaceOf("Foot.L").y, 0.1f, 0.03f);
}

TEST_F(Figures, TheDroidCollapsesAsARagdoll) {
    Add("droid");
    Set("Speed", 3.8f, 1);
    game.Do([&] {
        // The box is 1 high and its centre is at -0.5, so its top is the ground at 0.
        CreateEmpty("Floor", {.position = Vector3{0, -0.5f, 0}})->Add<BoxCollider>()->SetSize({20, 1, 20});
        const Ref<Ragdoll> ragdoll = skeleton->object.Add<Ragdoll>();
        ragdoll->bones = {"Hips",       "Torso",   "Head",    "UpperArm.L", "UpperArm.R", "LowerArm.L",
                          "LowerArm.R", "Thigh.L", "Thigh.R", "Shin.L",     "Shin.R"};
        ragdoll->Fall();
    });
    game.Run(4);
    // Above 0 nothing has sunk into the floor, below 0.6 nothing still stands, and within 2.5 of
    // the origin nothing was flung away.
    for (const char* bone : {"Head", "Hips", "Shin.L", "LowerArm.R"}) {
        EXPECT_THAT(PlaceOf(bone).y, testing::AllOf(testing::Gt(0), testing::Lt(0.6f))) << bone;
        EXPECT_LT(PlaceOf(bone).Length(), 2.5f) << bone;
    }
}

}  // namespace
