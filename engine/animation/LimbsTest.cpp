/*
 * Runs the solvers on a small generated man, in a game that is stepped by hand, and compares where
 * the bones end up in the world. `Limbs` sets up the man and a target; a test adds a solver, moves
 * the target, steps and measures. `Tracked` builds on that with a headset and two hands to follow.
 * Objects and components are created and destroyed inside `game.Do`, while plain fields and
 * transforms are set directly between frames.
 */
#include <gmock/gmock.h>

#include "engine/animation/Classes.h"
#include "engine/animation/FeetOnGround.h"
#include "engine/animation/LookAt.h"
#include "engine/animation/Reach.h"
#include "engine/animation/TrackedBody.h"
#include "engine/animation/TurretAim.h"
#include "engine/maths/Geometry.h"
#include "engine/maths/Random.h"
#include "engine/models/TestModel.h"
#include "engine/objects/Create.h"
#include "engine/testing/TestGame.h"

namespace {

/// A hillside that rises to the right, with a step across it.
class Hill : public Component, public Ground {
public:
    static void Describe(ClassOf<Hill>&) {}
    // At x 0.3 the ground is 0.15 high, and 0.35 beyond the step.
    static float HeightAt(Vector3 place) { return place.x * 0.5f + (place.z > 0.3f ? 0.2f : 0); }

private:
    std::optional<Footing> Below(Vector3 point, float depth) override {
        const float height = HeightAt(point);
        // Ground above the starting point counts as not found, just like ground that is too deep:
        // from a height of 1 with a depth of 1, only heights from 0 to 1 are met.
        if (height > point.y || height < point.y - depth)
            return {};
        // Square to the slope, which rises 0.5 for each metre to the right. The step does not tilt
        // it.
        return Footing{{point.x, height, point.z}, Vector3{-0.5f, 1, 0}.Normalized()};
    }
};

/// A man of 1.8 m with his arms stretched out. The bones of his left side are turned as modelling programs do
/// it, along the limb.
std::string Man() {
    // Each place is relative to the parent bone. The man's left is at positive x here but at
    // negative x in the scene, as the hands in the tests below show.
    TestModel model;
    const float half = std::sqrt(0.5f);
    const int hips = model.Bone("Hips", -1, {0, 1, 0});
    const int torso = model.Bone("Torso", hips, {0, 0.2f, 0});
    model.Bone("Head", torso, {0, 0.45f, 0});
    const int right = model.Bone("Arm.R", torso, {-0.2f, 0.3f, 0});
    model.Bone("Hand.R", model.Bone("LowerArm.R", right, {-0.3f, 0, 0}), {-0.27f, 0, 0});
    // This quarter turn lays the bone's own y axis along the arm, so the bones after it are offset
    // along y. The lower arm is also rolled by a quarter turn about its length, so a solver that
    // takes a bone's axes for the model's fails on this side only.
    const int left = model.Bone("Arm.L", torso, {0.2f, 0.3f, 0}, {0, 0, -half, half});
    model.Bone("Hand.L", model.Bone("LowerArm.L", left, {0, 0.3f, 0}, {0, half, 0, half}), {0, 0.27f, 0});
    const int thigh = model.Bone("Thigh.R", hips, {-0.1f, -0.05f, 0});
    // The knee lies 2 cm in front of the line from thigh to foot. That is more than 1% of the 0.87
    // m between them, so a `Limb` can read the way it bends from the shape. The foot ends up at 1
    // - 0.05 - 0.45 - 0.42 = 0.08, the ankle height that later tests expect.
    model.Bone("Foot.R", model.Bone("Shin.R", thigh, {0, -0.45f, 0.02f}), {0, -0.42f, -0.02f});
    // Half a turn about x flips y and z, which is why the offsets below have the opposite signs of
    // the right leg's and still describe the same shape.
    const int other = model.Bone("Thigh.L", hips, {0.1f, -0.05f, 0}, {1, 0, 0, 0});
    model.Bone("Foot.L", model.Bone("Shin.L", other, {0, 0.45f, -0.02f}), {0, 0.42f, 0.02f});
    return model.Bytes();
}

class Limbs : public testing::Test {
protected:
    Limbs() : game(Classes()) {
        game.Write("models/man.glb", Man());
        game.Do([&] {
            man = CreateEmpty("Man");
            skeleton = man->Add<Skeleton>();
            skeleton->model = {"man"};
            skeleton->Model();
            target = CreateEmpty("Target");
        });
    }
    // Static, because it is called to build `game`, before the other members exist.
    static ClassList Classes() {
        ClassList classes;
        AddAnimationClasses(classes);
        return classes;
    }

    template <class T>
    Ref<T> Add() {
        Ref<T> solver;
        game.Do([&] { solver = man->Add<T>(); });
        return solver;
    }
    /// One frame later, with the target there.
    void StepTo(Vector3 place) {
        target->transform.SetPosition(place);
        game.Step();
    }
    Vector3 At(const char* bone) { return skeleton->Position(skeleton->Find(bone)); }
    // Where the side of a bone that faced forward in the made model points now. Going through
    // `toBone` makes this independent of how the bone's own axes lie.
    Vector3 Facing(const char* bone) {
        const int number = skeleton->Find(bone);
        return skeleton->Rotation(number) *
               skeleton->Model().bones[static_cast<std::size_t>(number)].toBone.Vector(Vector3::Forward);
    }

    TestGame game;
    Ref<SceneObject> man, target;
    Ref<Skeleton> skeleton;
};

TEST_F(Limbs, HandsAndFeetReachTheirTargets) {
    // Moved, turned and scaled, so that mixing up the spaces of world, model and bone shows as a
    // miss.
    man->transform.SetPlace({5, 1, -3}, Quaternion::Euler(10, 130, 0));
    man->transform.SetLocalScale(Vector3::One * 1.1f);
    const struct {
        const char *end, *joint, *top;
        // The arms are made straight and need a direction for the elbow. Zero leaves the knees to
        // the shape of the legs, which bends them forward.
        Vector3 bend;
    } cases[] = {{"Hand.R", "LowerArm.R", "Arm.R", {0, -0.3f, -1}},
                 {"Hand.L", "LowerArm.L", "Arm.L", {0, -0.3f, -1}},
                 {"Foot.R", "Shin.R", "Thigh.R", {}},
                 {"Foot.L", "Shin.L", "Thigh.L", {}}};
    Random random(4);
    for (const auto& [end, joint, top, bend] : cases) {
        const Ref<Reach> reach = Add<Reach>();
        reach->end.bone = end;
        reach->bend = bend;
        reach->target = target;
        const Vector3 wanted = man->transform.Rotation() * (bend == Vector3::Zero ? Vector3::Forward : bend);
        for (int i = 0; i < 200; i++) {
            // Within reach of all four limbs: at a scale of 1.1 the arms, the shorter ones, span
            // 0.03 to 0.63 m.
            const Vector3 way = random.OnSphere() * random.Float(0.1f, 0.6f);
            StepTo(At(top) + way);
            ASSERT_LT(Distance(At(end), target->transform.Position()), 1e-3f) << end << " to " << i;
            // The joint is where it can be, as far as the way itself leaves a choice.
            const Vector3 beside = At(joint) - NearestOnSegment(At(top), At(end), At(joint));
            // The offset of the joint from the line between root and end must not point against
            // the wanted side. The small allowance covers limbs that are almost straight.
            ASSERT_GE(Dot(beside, wanted), -1e-3f) << end << " to " << i;
        }
        // Five metres away, far beyond the limb's length.
        StepTo(At(top) + Vector3{3, 4, 0});
        EXPECT_LT(Angle(At(end) - At(top), {3, 4, 0}), 0.1f) << "out of reach it points there";
        // The lower half has to point there too, which shows that the limb is stretched and not
        // merely aimed.
        EXPECT_LT(Angle(At(end) - At(joint), {3, 4, 0}), 0.5f);
        // Otherwise this solver would go on pulling its limb toward the target during the next
        // case.
        game.Do([&] { reach->Destroy(); });
    }
}

TEST_F(Limbs, ArmsDoNotFlip) {
    const Ref<Reach> reach = Add<Reach>();
    reach->end.bone = "Hand.R";
    reach->bend = {0.3f, -0.5f, -1};
    reach->target = target;
    // From below over the front and the side up above the head, in and out of reach.
    const auto place = [&](int i) {
        // The pitch runs from 80 degrees down to 84.5 degrees up while the hand swings up to 49
        // degrees aside. The distance sways between 0.25 and 0.65 m, and as the arm is 0.57 m
        // long, it is stretched and bent again on the way.
        const float angle = static_cast<float>(i) * 0.5f;
        return At("Arm.R") + Quaternion::Euler(80 - angle, angle * 0.3f, 0) *
                                 Vector3{0, 0, 0.45f + 0.2f * std::sin(angle * 0.1f)};
    };
    // The first pose is reached outside the loop, since the jump from the stretched arm to it is
    // no flip.
    StepTo(place(0));
    for (int i = 1; i < 330; i++) {
        const Vector3 elbow = At("LowerArm.R");
        const Quaternion hand = skeleton->Rotation(skeleton->Find("LowerArm.R"));
        StepTo(place(i));
        // At a distance of 0.45 m the elbow lies about 0.17 m beside the line from shoulder to
        // hand. A flip to the other side would move it by some 0.35 m in a single frame, far over
        // this limit.
        ASSERT_LT(Distance(elbow, At("LowerArm.R")), 0.06f) << i;
        ASSERT_LT(Angle(hand, skeleton->Rotation(skeleton->Find("LowerArm.R"))), 12) << i;
    }
}

TEST_F(Limbs, SolversAreWeightedSwitchedAndStepped) {
    const Ref<Reach> reach = Add<Reach>();
    reach->end.bone = "Hand.R";
    reach->target = target;
    // The hand as it is without a solver, which weight 0 and a disabled solver both have to give
    // back.
    const Vector3 before = At("Hand.R"), goal{0.3f, 1.3f, 0.3f};
    reach->weight = 0;
    StepTo(goal);
    EXPECT_TRUE(IsNear(At("Hand.R"), before));
    reach->weight = 0.5f;
    StepTo(goal);
    const Vector3 between = At("Hand.R");
    EXPECT_GT(Distance(between, before), 0.05f);
    EXPECT_GT(Distance(between, goal), 0.05f);
    // Each frame has to start from the unsolved pose again. If it started from the last result,
    // half of the remaining way would be added every time and the hand would creep to the goal.
    game.Run(0.5f);
    EXPECT_LT(Distance(At("Hand.R"), between), 1e-4f) << "halves don't add up";

    game.Do([&] { reach->SetEnabled(false); });
    reach->weight = 1;
    game.Step();
    EXPECT_LT(Distance(At("Hand.R"), before), 1e-4f);
    int solved = 0;
    reach->Solved.Listen([&] { ++solved; });
    // The solver is still disabled here: a call to `Step` solves once all the same, and reports it
    // once.
    game.Do([&] { reach->Step(); });
    EXPECT_LT(Distance(At("Hand.R"), goal), 1e-3f);
    EXPECT_EQ(solved, 1);
}

TEST_F(Limbs, HeadsAndMuzzlesPointAtTargets) {
    const Ref<LookAt> look = Add<LookAt>();
    look->bones = {"Torso", "Head"};
    look->target = target;
    for (const Vector3 place : {Vector3{2, 1.5f, 3}, Vector3{-3, 4, 2}, Vector3{0, 0, 1}}) {
        StepTo(place);
        EXPECT_LT(Angle(Facing("Head"), place - At("Head")), 0.1f);
        // Sharing the turn between the listed bones must not cost the head its aim, which is
        // checked first.
        EXPECT_GT(Angle(Facing("Torso"), Vector3::Forward), 5) << "the back takes its share";
    }
    // Something that circles around him never throws his head about.
    StepTo({0, 1.5f, 5});
    // Two rounds at 2 degrees a frame, passing behind his back each time. The head stays within 81
    // degrees of forward, so it has to change sides there, and may do so by less than 5 degrees a
    // frame.
    for (int degrees = 2; degrees <= 720; degrees += 2) {
        const Vector3 before = Facing("Head");
        StepTo(Quaternion::Euler(0, static_cast<float>(degrees), 0) * Vector3{0, 1.5f, 5});
        ASSERT_LT(Angle(before, Facing("Head")), 5) << degrees;
        ASSERT_LT(Angle(Facing("Head"), Vector3::Forward), 81) << degrees;
    }

    game.Do([&] {
        // The muzzle sits beside the head and is turned against it, so pointing the head itself at
        // the target would miss. The near place makes the offset matter most, the far one the
        // angle.
        look->muzzle = CreateEmpty("Muzzle", {.parent = skeleton->Object(skeleton->Find("Head"))});
        look->muzzle->transform.SetLocalPlace({0.2f, -0.3f, 0.6f}, Quaternion::Euler(5, 10, 0), Vector3::One);
    });
    for (const Vector3 place : {Vector3{2, 1.5f, 3}, Vector3{-30, 10, 40}}) {
        StepTo(place);
        const Transform& muzzle = look->muzzle->transform;
        EXPECT_LT(Angle(muzzle.Forward(), place - muzzle.Position()), 0.2f);
    }
}

TEST_F(Limbs, FeetStandOnUnevenGround) {
    const Ref<FeetOnGround> feet = Add<FeetOnGround>();
    feet->feet = {{"Foot.L"}, {"Foot.R"}};
    feet->hips = "Hips";
    game.Do([&] { feet->ground = man->Add<Hill>(); });
    // No frame has passed since the solver was added, so this is still the ankle height of the
    // made pose, 0.08.
    const float ankle = At("Foot.L").y;
    for (const float heading : {0.0f, 90.0f, 200.0f}) {
        // He stands at the height of the hill below his middle. Facing ahead, his feet are 0.1 m
        // to either side, where the ground is 0.05 m lower and higher, so one leg has to stretch
        // and the other to bend.
        man->transform.SetPlace({0.3f, Hill::HeightAt({0.3f, 0, 0}), 0}, Quaternion::Euler(0, heading, 0));
        game.Run(1);
        for (const char* foot : {"Foot.L", "Foot.R"}) {
            EXPECT_NEAR(At(foot).y - Hill::HeightAt(At(foot)), ankle, 0.01f) << foot << " at " << heading;
            const Quaternion turn = skeleton->Rotation(skeleton->Find(foot));
            const Quaternion made = skeleton->Model().bones[std::size_t(skeleton->Find(foot))].madeTurn;
            // Taking out the made turn leaves only what was added since, so up turned by it is the
            // direction of the sole, whatever the axes of the bone. It should match the slope.
            EXPECT_LT(Angle(turn * made.Inverse() * Vector3::Up, Vector3{-0.5f, 1, 0}), 1) << foot;
        }
    }
}

TEST_F(Limbs, TurretsTurnWithinTheirLimits) {
    Ref<SceneObject> base, top, gun;
    Ref<TurretAim> aim;
    const auto build = [&](Vector3 headingAxis, Vector3 elevationAxis, Vector3 barrel) {
        base =
            CreateEmpty("Turret", {.position = Vector3{10, 2, 0}, .rotation = Quaternion::Euler(0, 90, 0)});
        top = CreateEmpty("Top", {.parent = base});
        // Stands the part's own heading axis upright, whichever one it is.
        top->transform.SetLocalPlace({0, 1, 0}, Quaternion::FromTo(headingAxis, Vector3::Up), Vector3::One);
        gun = CreateEmpty("Gun", {.parent = top});
        // Turns the gun so that its barrel points to the world's right, the way the base faces,
        // with its elevation axis level. The cross product is what the gun itself has for up.
        gun->transform.SetPlace({10, 3.5f, 0},
                                Quaternion::Look(Vector3::Right, Vector3::Up) *
                                    Quaternion::Look(barrel, Cross(barrel, elevationAxis)).Inverse());
        aim = base->Add<TurretAim>();
        aim->headingPart = top;
        aim->elevationPart = gun;
        aim->headingAxis = headingAxis;
        aim->elevationAxis = elevationAxis;
        aim->barrel = barrel;
        aim->target = target;
    };
    const auto heading = [&] { return gun->transform.Rotation() * aim->barrel; };

    // Parts from modelling programs turn about whatever axes they like.
    for (const auto& [up, side, barrel] : {std::array{Vector3::Up, Vector3::Right, Vector3::Forward},
                                           std::array{Vector3::Forward, Vector3::Up, -Vector3::Right},
                                           std::array{Vector3::Up, -Vector3::Right, Vector3::Forward}}) {
        game.Do([&] { build(up, side, barrel); });
        // The last two places lie about 2 degrees to either side of straight behind, where a
        // heading wraps from one half turn to the other.
        for (const Vector3 place :
             {Vector3{30, 10, 5}, Vector3{12, 3, 20}, Vector3{-20, 4, -1}, Vector3{-20, 4, 1}}) {
            target->transform.SetPosition(place);
            game.Run(2.5f);
            EXPECT_LT(Angle(heading(), place - gun->transform.Position()), 0.1f);
            EXPECT_TRUE(aim->IsInHeading() && aim->IsInElevation() && aim->IsAimed());
        }
        game.Do([&] { base->Destroy(); });
    }

    game.Do([&] { build(Vector3::Up, Vector3::Right, Vector3::Forward); });
    // Degrees from the way the base faces, and a speed in degrees a second.
    aim->leftLimit = -60;
    aim->rightLimit = 30;
    aim->headingSpeed = 10;
    StepTo({10, 0, -50});  // to the right by 90, and below
    EXPECT_FALSE(aim->IsInHeading());
    // The two limits are judged apart: a target too far to the side can still be at a height that
    // the gun reaches.
    EXPECT_TRUE(aim->IsInElevation());
    game.Run(1);
    // One second at 10 degrees a second. The tolerance takes in the frame that `StepTo` has
    // already run.
    EXPECT_NEAR(Angle(heading().Flat(), Vector3::Right), 10, 0.5f);
    game.Run(3);
    // Over four seconds the speed alone would allow more than 40 degrees, so it is the limit that
    // stops it at 30.
    EXPECT_NEAR(Angle(heading().Flat(), Vector3::Right), 30, 0.1f);
    EXPECT_FALSE(aim->IsAimed());
    // One metre ahead of the gun and 56.5 m above it, which is 89 degrees up.
    StepTo({11, 60, 0});
    EXPECT_FALSE(aim->IsInElevation());
    aim->target = {};
    // The way back from 30 degrees takes three seconds at this speed.
    game.Run(4);
    EXPECT_LT(Angle(heading(), Vector3::Right), 0.1f) << "without a target it goes back";
}

TEST_F(Limbs, TurretsMayBeBones) {
    const Ref<TurretAim> aim = Add<TurretAim>();
    aim->headingBone = "Torso";
    aim->elevationBone = "Head";
    aim->target = target;
    target->transform.SetPosition({-4, 3, 1});
    game.Run(2);
    EXPECT_TRUE(aim->IsAimed(0.1f));
    EXPECT_LT(Angle(Facing("Head"), Vector3{-4, 3, 1} - At("Head")), 0.1f);
    // The torso only turns about the upright axis. The height of the target is left to the head.
    EXPECT_NEAR(Facing("Torso").y, 0, 1e-4f);
}

class Tracked : public Limbs {
protected:
    Tracked() {
        body = Add<TrackedBody>();
        game.Do([&] {
            body->head = head = CreateEmpty("Headset", {.position = Vector3{0, 1.75f, 0.1f}});
            body->leftHand = left = CreateEmpty("Left", {.position = Vector3{-0.3f, 1.2f, 0.4f}});
            body->rightHand = right = CreateEmpty("Right", {.position = Vector3{0.3f, 1.2f, 0.4f}});
        });
        // One frame lets the body take up the tracked places before a test reads any bones.
        game.Step();
    }
    // Where the man's eyes are: the offset from the bone of the head grows with his size. It is
    // turned by the headset, not by the bone, so a wrongly turned head is only caught by comparing
    // directions.
    Vector3 Eyes() {
        return At("Head") + head->transform.Rotation() * (body->eyes * man->transform.LocalScale().y);
    }

    Ref<TrackedBody> body;
    Ref<SceneObject> head, left, right;
};

TEST_F(Tracked, BodiesFollowHeadAndHands) {
    const struct {
        const char* what;
        Vector3 place;
        Quaternion turn;
    } cases[] = {
        {"standing", {0, 1.75f, 0.1f}, {}},
        {"looking down", {0, 1.57f, 0.15f}, Quaternion::Euler(80, 0, 0)},
        {"turned", {0, 1.75f, 0}, Quaternion::Euler(-20, 150, 10)},
        {"squatting", {0.1f, 1.0f, 0.2f}, Quaternion::Euler(20, 0, 0)},
        {"elsewhere", {20, 1.75f, -7}, Quaternion::Euler(0, -100, 0)},
    };
    for (const auto& [what, place, turn] : cases) {
        SCOPED_TRACE(what);
        head->transform.SetPlace(place, turn);
        // Only the heading of the headset, so that the hands stay level before the chest when he
        // looks down or tilts his head.
        const Quaternion facing = Quaternion::Euler(0, turn.ToEuler().y, 0);
        left->transform.SetPosition(place + facing * Vector3{-0.3f, -0.4f, 0.3f});
        right->transform.SetPosition(place + facing * Vector3{0.25f, -0.5f, 0.2f});
        // Time to settle, even after the jump of more than 20 m to the last place.
        game.Run(4);
        EXPECT_LT(Distance(Eyes(), place), 1e-3f);
        EXPECT_LT(Angle(Facing("Head"), turn.Forward()), 0.5f);
        EXPECT_LT(Distance(At("Hand.L"), left->transform.Position()), 1e-3f);
        EXPECT_LT(Distance(At("Hand.R"), right->transform.Position()), 1e-3f);

        // Nobody tracks these.
        EXPECT_LT((At("Hips") - place).Flat().Length(), 0.55f);
        EXPECT_GT(At("Hips").y, 0.3f);
        EXPECT_LT(Angle(Facing("Hips").Flat(), facing.Forward()), 36);
        for (const char* foot : {"Foot.L", "Foot.R"}) {
            EXPECT_NEAR(At(foot).y, 0.08f, 0.01f) << foot;
            EXPECT_LT((At(foot) - At("Hips")).Flat().Length(), 0.5f) << foot;
        }
        for (const char* knee : {"Shin.L", "Shin.R"})
            EXPECT_GT(Dot(At(knee) - At("Hips"), facing.Forward()), -0.1f) << knee;
    }
}

TEST_F(Tracked, FeetStepOneAtATimeAndStandStill) {
    int lifted = 0;
    // Moves the headset ahead at a speed in metres a second, counting on 90 frames a second. A
    // failed `ASSERT` leaves only this lambda, and the test goes on after it.
    const auto walk = [&](float speed, int frames) {
        Vector3 before[] = {At("Foot.L"), At("Foot.R")};
        for (int i = 0; i < frames; i++) {
            head->transform.SetPosition(head->transform.Position() + Vector3::Forward * (speed / 90));
            game.Step();
            const Vector3 now[] = {At("Foot.L"), At("Foot.R")};
            ASSERT_FALSE(now[0].y > 0.1f && now[1].y > 0.1f) << "one foot always stands";
            for (int foot = 0; foot < 2; foot++) {
                ASSERT_LT(Distance(now[foot], before[foot]), 0.15f) << "feet don't jump";
                // Counts feet in the air, frame by frame. A standing ankle is at 0.08, so above
                // 0.1 it is lifted and below 0.081 it stands.
                lifted += now[foot].y > 0.1f;
                if (now[foot].y < 0.081f && before[foot].y < 0.081f)
                    ASSERT_LT(Distance(now[foot], before[foot]), 2e-3f) << "feet don't slide";
                before[foot] = now[foot];
            }
        }
    };
    // Three seconds and 3.6 m. The head moves 13 mm a frame, while a standing foot may move no
    // more than 2 mm.
    walk(1.2f, 270);
    EXPECT_GT(lifted, 60);
    EXPECT_LT((At("Foot.L") - At("Hips")).Flat().Length(), 0.6f);
    // A step that has begun may end during this second; only the next one has to be free of steps.
    walk(0, 90);
    lifted = 0;
    walk(0, 90);
    EXPECT_EQ(lifted, 0);
}

TEST_F(Tracked, BodiesTakeOverThePlayersSize) {
    head->transform.SetPosition({0, 1.5f, 0.1f});
    left->transform.SetPosition({-0.8f, 1.25f, 0});
    right->transform.SetPosition({0.8f, 1.25f, 0});
    game.Do([&] { body->Calibrate(); });
    game.Step();
    // At a scale of 1 his eyes are at 1.75, so a headset at 1.5 makes him 0.857 times as large.
    EXPECT_NEAR(man->transform.LocalScale().y, 1.5f / 1.75f, 1e-3f);
    // Size alone would not do: made with 1.54 m from hand to hand, he would span 1.32 m at that
    // scale, but these hands are 1.6 m apart.
    EXPECT_LT(Distance(At("Hand.L"), {-0.8f, 1.25f, 0}), 0.02f);
    EXPECT_LT(Distance(At("Hand.R"), {0.8f, 1.25f, 0}), 0.02f);
    EXPECT_GT(At("Hips").y, 0.8f) << "he stands upright again";

    const Vector3 size = man->transform.LocalScale();
    head->transform.SetPosition({0, 0.2f, 0});
    game.Do([&] { body->Calibrate(); });
    EXPECT_EQ(man->transform.LocalScale(), size) << "a headset on the floor measures nothing";
}

}  // namespace
