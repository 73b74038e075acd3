#pragma once

#include "engine/animation/Ground.h"
#include "engine/animation/Limb.h"
#include "engine/animation/Solver.h"
#include "engine/animation/Steps.h"

/// Lets a human body follow a head and two hands, as a headset and its controllers tell them. Hips, back and
/// feet are guessed: the hips hang below the head and the back leans when it goes down, the feet step after
/// the body.
class TrackedBody : public Solver {
public:
    static void Describe(ClassOf<TrackedBody>& it);

    // Bones of the model.
    std::string hipsBone = "Hips";
    std::vector<std::string> spineBones{"Torso"};  // from below to above, without the head
    std::string headBone = "Head";
    LimbEnd leftArm{"Hand.L"}, rightArm{"Hand.R"};
    LimbEnd leftLeg{"Foot.L"}, rightLeg{"Foot.R"};
    /// Between the eyes, as seen from the head bone in the space of the model.
    Vector3 eyes{0, 0.1f, 0.1f};

    // Where the eyes are, and the hands: forward runs along the fingers, up out of the back of the hand. A
    // hand without a target stays as it was animated.
    Ref<SceneObject> head, leftHand, rightHand;
    /// Tracked too, if there is such a thing.
    Ref<SceneObject> hips;
    /// None is a floor at the height of this object.
    Ref<Ground> ground;

    /// How long the player's arms are beside those of the model.
    float armLength = 1;
    /// 0 is all of the body; from 1 on the legs stay as they were animated, from 2 on the back is stiff.
    int detail = 0;

    /// Takes over the height and the arms of a player who stands upright and stretches both arms out to the
    /// sides. Arms that hang count as those of the model.
    void Calibrate();
    /// After a jump to another place: nothing is carried over.
    void Reset() { isReset = true; }

private:
    struct Side {
        const LimbEnd& arm;
        const LimbEnd& leg;
        const Ref<SceneObject>& hand;
        float sign;  // of x
    };
    std::array<Side, 2> Sides() const;

    void Solve() override;
    void TurnAfterHead();
    void PlaceTrunk();
    void ReachWithArm(const Side& side);
    void StandOnLegs();
    /// Lowers the hips until the standing feet reach the ground.
    void Sink();

    const Bone& BoneCalled(const std::string& name) const;
    /// Where a limb ended when the model was made.
    Vector3 MadeEnd(const LimbEnd& end) const;
    float Scale() const { return Bones().transform.WorldScale().y; }
    /// Where the head bone belongs.
    Vector3 HeadPlace() const;
    float FloorBelow(Vector3 place) const;
    Quaternion Facing() const { return Quaternion::AngleAxis(heading, Vector3::Up); }

    bool isReset = true;
    /// Of the trunk, about the vertical.
    float heading = 0;
    float sunk = 0;
    Steps steps;
};
