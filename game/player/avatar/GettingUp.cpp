/*
 * Leads a skeleton from the pose in which it lay to the one it holds when `Pose` is called.
 * `Begin` has to come first, as it records the bones, hips and feet to start from. `Pose` reads
 * its goals from the skeleton before it overwrites them, then sets bones, hips, feet and hands in
 * this order, since the limbs have to reach from where the hips have got to. Each part moves in
 * its own stretch of the share, and these overlap.
 */
#include "game/player/avatar/GettingUp.h"

#include "engine/animation/TrackedBody.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"

namespace {

/// How much is done of something that begins and ends at these shares of the whole.
float Between(float begin, float end, float share) {
    // Held at 0 before the begin and at 1 after the end: from 0.05 to 0.75, a share of 0.4 is half
    // the way before easing. The two must differ.
    return Eased(Ease::Smooth, Clamp01((share - begin) / (end - begin)));
}

BonePlace FootOf(Skeleton& skeleton, const LimbEnd& end) {
    const Limb leg(skeleton, end);
    // A leg without an end bone has a negative index there, and lends the turn of its lower bone;
    // `PutFoot` then turns nothing.
    return {leg.End(), skeleton.Rotation(leg.EndBone() < 0 ? leg.Lower() : leg.EndBone())};
}

}  // namespace

void GettingUp::Begin(const TrackedBody& body, Skeleton& skeleton) {
    bones.clear();
    for (int bone = 0; bone < std::ssize(skeleton.Model().bones); bone++)
        bones.push_back(skeleton.Local(bone));
    const int hips = skeleton.Find(body.hipsBone);
    hipsPlace = skeleton.Position(hips);
    hipsTurn = skeleton.Rotation(hips);
    feet = {FootOf(skeleton, body.leftLeg), FootOf(skeleton, body.rightLeg)};
}

void GettingUp::Pose(const TrackedBody& body, Skeleton& skeleton, float share) const {
    constexpr float CrouchingHeight = 0.45f, CrouchingLean = 48, SittingBack = 0.16f;
    // Hips and feet of the standing pose are read here, because the loop below blends the bones
    // away from it.
    const int hips = skeleton.Find(body.hipsBone);
    const Vector3 standing = skeleton.Position(hips);
    const Quaternion upright = skeleton.Rotation(hips);
    const std::array<BonePlace, 2> goals{FootOf(skeleton, body.leftLeg), FootOf(skeleton, body.rightLeg)};
    const float floor = skeleton.transform.Position().y;

    for (int bone = 0; bone < std::ssize(bones); bone++)
        skeleton.SetLocal(
            bone, Blend(bones[std::size_t(bone)], skeleton.Local(bone), Between(0.05f, 0.75f, share)));
    const Vector3 ahead = body.Facing().Forward();
    Vector3 crouching = standing - ahead * SittingBack;
    // With the floor at 0 and standing hips at 0.95 m, it crouches at about 0.43 m.
    crouching.y = Blend(floor, standing.y, CrouchingHeight);
    const Quaternion bent = Quaternion::AngleAxis(CrouchingLean, body.Facing().Right()) * upright;
    const float up = Between(0, 0.6f, share), rising = Between(0.4f, 1, share);
    // It sits until its feet are there.
    crouching.y = Blend(hipsPlace.y, crouching.y, Between(0.25f, 0.6f, share));
    // The crouch is complete at 0.6, but rising begins at 0.4, so the hips don't stop between the
    // two. At 1 they are just where the standing pose has them.
    skeleton.SetPosition(hips, Blend(Blend(hipsPlace, crouching, up), standing, rising));
    skeleton.SetRotation(hips, Slerp(Slerp(hipsTurn, bent, up), upright, rising));

    // The knees of who lies face down would bend into the ground.
    const float drawn = Between(0, 0.15f, share) * (1 - Between(0.5f, 0.9f, share));
    // The pull is full from 0.15 to 0.5 and gone by 0.9. It goes ahead and up, and twice as far
    // outwards, to the left for one knee and to the right for the other.
    const Vector3 knee = (ahead + Vector3::Up) * drawn, out = body.Facing().Right() * (2 * drawn);
    // The left foot sets off first, and the right one follows before it has arrived.
    PutFoot(skeleton, 0, body.leftLeg, goals[0], Between(0.05f, 0.4f, share), knee - out);
    PutFoot(skeleton, 1, body.rightLeg, goals[1], Between(0.15f, 0.52f, share), knee + out);
    for (const LimbEnd& arm : {body.leftArm, body.rightArm})
        PushWithHand(skeleton, arm, floor, share);
}

void GettingUp::PutFoot(Skeleton& skeleton, std::size_t side, const LimbEnd& end, const BonePlace& standing,
                        float share, Vector3 knee) const {
    constexpr float Lift = 0.05f;
    Limb leg(skeleton, end, Vector3::Forward);
    const BonePlace place = Blend(feet[side], standing, share);
    // The added height is 0 at both ends and 5 cm halfway, so the foot clears the ground but still
    // ends on its goal.
    leg.Reach(place.position + Vector3::Up * (4 * Lift * share * (1 - share)), leg.Bend() + knee);
    if (leg.EndBone() >= 0)
        skeleton.SetRotation(leg.EndBone(), place.rotation);
}

void GettingUp::PushWithHand(Skeleton& skeleton, const LimbEnd& end, float floor, float share) const {
    constexpr float Wrist = 0.08f, Reach = 0.95f;
    Limb arm(skeleton, end, -Vector3::Forward);
    const Vector3 shoulder = skeleton.Position(arm.Upper());
    // The shoulder's height in arm lengths: up to 0.95 the hand may lean fully, at 1.125 by half,
    // and from 1.3 on not at all.
    const float far = (shoulder.y - floor) / arm.Length();
    // It lets go of the ground once that is out of reach.
    const float weight =
        Between(0, 0.2f, share) * Clamp01((1.3f - far) / (1.3f - Reach)) * (1 - Between(0.45f, 0.65f, share));
    if (weight <= 0)
        return;
    // Halfway between the hand and the spot below the shoulder, with the wrist a little above the
    // floor.
    const Vector3 hand = arm.End(),
                  support{Blend(hand.x, shoulder.x, 0.5f), floor + Wrist, Blend(hand.z, shoulder.z, 0.5f)};
    arm.Reach(Blend(hand, support, weight), arm.Bend());
}
