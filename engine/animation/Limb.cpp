/*
 * Solves a chain of two bones as a triangle whose sides are the two bone lengths and the distance
 * to the goal. The constructor finds the bones and the axis of the joint in the model as made;
 * `Reach` measures the current pose, places the joint and turns both bones to fit. `Bend` supplies
 * a direction for the joint that follows the body.
 */
#include "engine/animation/Limb.h"

#include <algorithm>
#include <stdexcept>

namespace {

/// What is left of a direction across another one.
Vector3 Across(Vector3 direction, Vector3 along) {
    const Vector3 unit = along.Normalized();
    return direction - unit * Dot(direction, unit);
}

}  // namespace

void LimbEnd::Describe(ClassOf<LimbEnd>& it) {
    it.Field("bone", &LimbEnd::bone);
    it.Field("tip", &LimbEnd::tip);
}

Limb::Limb(Skeleton& skeleton, const LimbEnd& limbEnd, Vector3 wantedBend)
    : skeleton(skeleton), tip(limbEnd.tip), bend(wantedBend) {
    // Passes -1 on, so one check of `upper` catches a chain that is too short at either step.
    const auto parentOf = [&](int bone) { return bone < 0 ? -1 : Made(bone).parent; };
    const int last = skeleton.Find(limbEnd.bone);
    end = tip == Vector3::Zero ? last : -1;
    lower = end < 0 ? last : parentOf(end);
    upper = parentOf(lower);
    if (upper < 0)
        throw std::invalid_argument("a limb that ends at " + limbEnd.bone + " needs two bones above it");
    if (end >= 0)
        tip = skeleton.Local(end).position;

    const Vector3 top = Made(upper).made.origin, joint = Made(lower).made.origin,
                  bottom = Made(lower).made.Point(tip);
    if (bend == Vector3::Zero)
        bend = Across(joint - top, bottom - top);
    // A joint less than 1% of the limb's length off the straight line gives no dependable
    // direction.
    if (Across(bend, bottom - top).Length() < 0.01f * Distance(top, bottom))
        bend = Vector3::Forward;
    hinge = Cross(bottom - top, bend).Normalized();
}

Vector3 Limb::End() const {
    if (end >= 0)
        return skeleton.Position(end);
    const Vector3 joint = skeleton.Position(lower);
    return joint + skeleton.Rotation(lower) * tip.Scaled(skeleton.transform.WorldScale());
}

float Limb::Length() const {
    const Vector3 joint = skeleton.Position(lower);
    return Distance(skeleton.Position(upper), joint) + Distance(joint, End());
}

// Carried by the bone above the limb, so that a turned torso takes the elbow's direction with it.
Vector3 Limb::Bend() const {
    const int above = Made(upper).parent;
    if (above < 0)
        return skeleton.transform.Rotation() * bend;
    return skeleton.Rotation(above) * Made(above).toBone.Vector(bend);
}

// Matches two directions, the bone's length and the joint's axis, which settles its roll as well.
Quaternion Limb::Turned(int bone, Vector3 alongInBone, Vector3 along, Vector3 newHinge) const {
    return Quaternion::Look(along, newHinge) *
           Quaternion::Look(alongInBone, Made(bone).toBone.Vector(hinge)).Inverse();
}

void Limb::Reach(Vector3 goal, Vector3 wantedBend) {
    const Vector3 top = skeleton.Position(upper), joint = skeleton.Position(lower), bottom = End();
    const float upperLength = Distance(top, joint), lowerLength = Distance(joint, bottom);
    // A goal at the root of the limb gives no direction, so the present one is kept.
    const Vector3 way = IsNear(goal, top) ? bottom - top : goal - top;
    const Vector3 along = way.Normalized();
    const Vector3 side = Across(wantedBend, along).Normalized();
    const float shortest = std::abs(upperLength - lowerLength);
    // Bones of 0.3 and 0.27 can only end between 0.03 and 0.57 from the root.
    const float distance = std::clamp(Distance(goal, top), shortest, upperLength + lowerLength);
    if (distance <= 0 || upperLength <= 0 || side == Vector3::Zero)
        return;

    // How far along the way the joint lies, and how far beside it.
    const float before =
        (upperLength * upperLength + distance * distance - lowerLength * lowerLength) / (2 * distance);
    // Bones of 3 and 4 with a distance of 5 put the joint 1.8 along the way and 2.4 beside it.
    // Rounding can make the difference slightly negative when the limb is straight.
    const float beside = std::sqrt(std::max(0.0f, upperLength * upperLength - before * before));
    const Vector3 newJoint = top + along * before + side * beside;
    const Vector3 newHinge = Cross(along, side);
    // The upper bone goes first, as it carries the lower one.
    skeleton.SetRotation(upper, Turned(upper, skeleton.Local(lower).position, newJoint - top, newHinge));
    skeleton.SetRotation(lower, Turned(lower, tip, top + along * distance - newJoint, newHinge));
}
