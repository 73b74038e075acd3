#pragma once

#include "engine/animation/Fingers.h"
#include "engine/animation/Ground.h"
#include "engine/animation/Limb.h"
#include "engine/animation/Solver.h"
#include "engine/animation/Steps.h"

/// Lets a human body follow a head and two hands, as a headset and its controllers tell them. Hips, back and
/// feet are guessed: the hips hang below the head and the back leans when it goes down, the feet step after
/// the body or walk as they were animated.
class TrackedBody : public Solver {
public:
    static void Describe(ClassOf<TrackedBody>& it);

    // Bones of the model.
    std::string hipsBone = "Hips";
    std::vector<std::string> spineBones{"Torso"};  // from below to above, up to the one that carries the arms
    std::string headBone = "Head";
    LimbEnd leftArm{"Hand.L"}, rightArm{"Hand.R"};
    LimbEnd leftLeg{"Foot.L"}, rightLeg{"Foot.R"};
    /// Between the eyes, as seen from the head bone in the space of the model.
    Vector3 eyes{0, 0.1f, 0.1f};

    // Where the eyes are, and the hands, with the axes of a `TrackedPose`. A hand without a target stays as
    // it was animated.
    Ref<SceneObject> head, leftHand, rightHand;
    /// Tracked too, if there is such a thing.
    Ref<SceneObject> hips;
    /// None is a floor at the height of this object.
    Ref<Ground> ground;

    struct Arm {
        /// How long the player's arm is beside that of the model.
        float length = 1;
        WristPlace wrist;
        /// Where the elbow points. Without one it hangs down and out, behind the hand.
        Ref<SceneObject> elbowGoal;
        /// 1 keeps the hand on its target; toward 0 it swings as it was animated.
        float weight = 1;

        static void Describe(ClassOf<Arm>& it);
    };
    Arm left, right;

    /// 1 holds the head at its place, whatever the body does below it; toward 0 it bobs as it was animated.
    float headWeight = 1;
    /// 1 lets the feet step by themselves below a straight back; toward 0 hips, back and feet move as they
    /// were animated, as far as a crouch leaves them room.
    float stepping = 1;
    /// Leans the body into what drives it, in metres a second squared; over the ground.
    Vector3 drive;
    /// So many metres the knees give, and the head with them as far as it is free to.
    float dip = 0;
    /// So much of its clip a body keeps while its feet step by themselves: it breathes, and stands with one
    /// foot before the other.
    float ease = 0;
    /// How far apart the stepping feet stand, beside how the model was made.
    float stance = 1;
    /// Turns the animated legs to the right, in degrees: one clip so walks in all directions near its own.
    float legTurn = 0;
    /// Toward 1 the animated legs stretch to the ground, as before a landing, each of them so many metres
    /// ahead of the hips or behind.
    float legStretch = 0, stretchedStride = 0;
    /// How much of the head's turn the trunk makes up for in a second.
    float turnPace = 0.7f;
    /// For eyes that turn on the spot, as a mouse turns them: a nod neither lifts nor shifts the body.
    bool nodsOnTheSpot = false;
    /// So many metres the body draws back from a look straight down, which would meet its own neck.
    float drawsBack = 0;
    /// 0 is all of the body; from 1 on the legs stay as they were animated, from 2 on the back is stiff.
    int detail = 0;

    /// Takes over the height and the arms of a player who stands upright and stretches both arms out to the
    /// sides. Arms that hang count as those of the model.
    void Calibrate();
    /// After a jump to another place: nothing is carried over.
    void Reset() { isReset = true; }
    /// Of the trunk, about the vertical.
    Quaternion Facing() const { return Quaternion::AngleAxis(heading, Vector3::Up); }
    /// A crouching body takes shorter steps than those animated: so long is each beside them.
    float StrideShare() const;
    /// From the shoulder to where the wrist belonged when it was last solved, in metres of the model.
    float ArmReach(bool isLeft) const { return reaches[isLeft ? 0 : 1]; }

private:
    struct Side {
        const LimbEnd& arm;
        const LimbEnd& leg;
        const Ref<SceneObject>& hand;
        const Arm& fit;
        float sign;  // of x

        std::size_t Number() const { return sign < 0 ? 0 : 1; }
    };
    /// What the clip has made of the body, in the space of the model.
    struct Animated {
        Vector3 hips, head;
        std::array<BonePlace, 2> feet;
        /// Of the hips, and of each bone of the back, away from how the model was made.
        std::vector<Quaternion> trunk;
    };
    std::array<Side, 2> Sides() const;

    void Solve() override;
    Animated ReadAnimated() const;
    void TurnAfterHead();
    void PlaceTrunk(const Animated& animated);
    /// How the body leans as a whole.
    Quaternion Tilt() const;
    /// In degrees: the shoulder of the hand that reaches further comes forward.
    float ChestTurn() const;
    void ReachWithArm(const Side& side);
    LimbEnd Lengthen(const Side& side) const;
    void Shrug(const Limb& arm, Vector3 goal) const;
    void TurnHand(const Side& side, const Limb& arm, Quaternion turn);
    void StandOnLegs(const Animated& animated);
    BonePlace AnimatedFoot(const Side& side, const Animated& animated, Vector3 hipsPlace) const;
    /// Lowers the hips until the standing feet reach the ground, and as they were animated.
    void Sink(const Animated& animated);

    const Bone& Made(int bone) const { return Bones().Model().bones[static_cast<std::size_t>(bone)]; }
    const Bone& BoneCalled(const std::string& name) const { return Made(Bones().Find(name)); }
    /// Where a limb ended when the model was made.
    Vector3 MadeEnd(const LimbEnd& end) const;
    float Scale() const { return Bones().transform.WorldScale().y; }
    /// Where the head bone belongs.
    Vector3 HeadPlace() const;
    float FloorBelow(Vector3 place) const;

    bool isReset = true;
    float heading = 0;
    float sunk = 0;
    /// From 0 for a body that stands upright to 1 for one that crouches.
    float crouch = 0;
    /// From the hips to below where a crouching body has its weight.
    Vector3 poise;
    Steps steps;
    std::array<float, 2> reaches{};
    std::array<std::optional<Quaternion>, 2> madeHands;
};
