/*
 * Swings a gun's two parts toward a goal, a little each frame. The first frame finds the parts and
 * notes how they stand; each late frame puts them back to that rest, measures the wanted angles
 * from there, holds them within the limits, moves the kept heading and elevation toward them and
 * writes both rotations anew. The angles are kept here and not read back from the parts, so
 * rotations that an animation writes do not add up. Recoil comes last because it needs the
 * finished rotation.
 */
#include "engine/animation/TurretAim.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Skeleton.h"
#include "engine/maths/Numbers.h"

namespace {

/// How far a direction rises along an axis, in degrees.
float RiseOf(Vector3 direction, Vector3 axis) {
    // Square to the axis is 0, along it 90 and against it -90: a direction 60 degrees away from
    // the axis rises by 30.
    return 90 - Angle(direction, axis);
}

}  // namespace

// Content can set only what is listed here. `point` is not, so code has to set it.
void TurretAim::Describe(ClassOf<TurretAim>& it) {
    it.Field("headingPart", &TurretAim::headingPart);
    it.Field("elevationPart", &TurretAim::elevationPart);
    it.Field("headingBone", &TurretAim::headingBone);
    it.Field("elevationBone", &TurretAim::elevationBone);
    it.Field("headingAxis", &TurretAim::headingAxis);
    it.Field("elevationAxis", &TurretAim::elevationAxis);
    it.Field("barrel", &TurretAim::barrel);
    it.Field("leftLimit", &TurretAim::leftLimit);
    it.Field("rightLimit", &TurretAim::rightLimit);
    it.Field("lowLimit", &TurretAim::lowLimit);
    it.Field("highLimit", &TurretAim::highLimit);
    it.Field("headingSpeed", &TurretAim::headingSpeed);
    it.Field("elevationSpeed", &TurretAim::elevationSpeed);
    it.Field("target", &TurretAim::target);
}

void TurretAim::OnFirstFrame() {
    // A bone's name wins over an object set directly, but only if there is a skeleton; otherwise
    // the objects stay as they were set.
    if (const Ref<Skeleton> skeleton = object.GetBelow<Skeleton>(Inactive::Include)) {
        if (!headingBone.empty())
            headingPart = skeleton->Object(skeleton->Find(headingBone));
        if (!elevationBone.empty())
            elevationPart = skeleton->Object(skeleton->Find(elevationBone));
    }
    if (!headingPart || !elevationPart)
        throw std::runtime_error("it needs one part for the heading and one for the elevation");
    // Read once, before the first aiming turns the parts: all later angles, and the way home after
    // a recoil, count from these.
    headingRest = headingPart->transform.LocalRotation();
    elevationRest = elevationPart->transform.LocalRotation();
    elevationPlace = elevationPart->transform.LocalPosition();
}

std::optional<Vector3> TurretAim::Goal() const {
    return target ? target->transform.Position() : point;
}

Vector3 TurretAim::Barrel() const {
    return elevationPart->transform.Rotation() * barrel.Normalized();
}

bool TurretAim::IsAimed(float degrees) const {
    const std::optional<Vector3> goal = Goal();
    // Measured from the pose the parts have at the time of the call, so before the late step it
    // still tells of the older aim. Without a goal it is false.
    return goal && elevationPart && Angle(Barrel(), *goal - elevationPart->transform.Position()) <= degrees;
}

void TurretAim::OnLateFrame() {
    if (!headingPart || !elevationPart)
        return;
    // Both parts as they stand at first: what the limits count from.
    headingPart->transform.SetLocalRotation(headingRest);
    // With both parts at rest, the three directions below follow whatever carries the turret but
    // not its own turning. Read any later, the limits would swing along with the gun.
    elevationPart->transform.SetLocalRotation(elevationRest);
    const Vector3 upright = headingPart->transform.Rotation() * headingAxis.Normalized();
    const Vector3 ahead = Barrel();
    const Vector3 side = elevationPart->transform.Rotation() * elevationAxis;

    // These zeros stand when there is no goal, and so lead the parts back to rest, as far as the
    // limits include it.
    float wantedHeading = 0, wantedElevation = 0;
    isInHeading = isInElevation = false;
    if (const std::optional<Vector3> goal = Goal()) {
        // Seen from where the upper part is now, which may swing around with the lower one.
        headingPart->transform.SetLocalRotation(headingRest * Quaternion::AngleAxis(heading, headingAxis));
        const Vector3 way = *goal - elevationPart->transform.Position();
        const auto flat = [&](Vector3 direction) { return direction - upright * Dot(direction, upright); };
        // A goal straight above or below along the heading axis has no direction around it, so the
        // wanted heading stays 0 instead of coming from a vector of almost no length.
        if (flat(way).LengthSquared() > 1e-6f)
            wantedHeading = SignedAngle(flat(ahead), flat(way), upright);
        // The barrel's own rise at rest is taken off: a goal 30 degrees up, for a barrel that
        // rests 5 degrees up, needs an elevation of 25.
        wantedElevation = RiseOf(way, upright) - RiseOf(ahead, upright);
        // Judged before the clamping below, after which every angle would seem to be within the
        // limits.
        isInHeading = wantedHeading >= leftLimit && wantedHeading <= rightLimit;
        isInElevation = wantedElevation >= lowLimit && wantedElevation <= highLimit;
    }

    // All the way around the shorter way is taken; otherwise none may lead through what is barred.
    if (rightLimit - leftLimit >= 360)
        wantedHeading = heading + ::Repeat(wantedHeading - heading + 180, 360) - 180;
    else
        wantedHeading = std::clamp(wantedHeading, leftLimit, rightLimit);
    wantedElevation = std::clamp(wantedElevation, lowLimit, highLimit);
    // On a full circle the heading may run past 180: at 170 with a goal at -170 the wanted heading
    // has become 190, so the part goes on by 20 degrees and not back by 340.
    heading = MoveToward(heading, wantedHeading,
                         headingSwing.Go(std::abs(wantedHeading - heading), headingSpeed, FrameTime()));
    elevation =
        MoveToward(elevation, wantedElevation,
                   elevationSwing.Go(std::abs(wantedElevation - elevation), elevationSpeed, FrameTime()));

    // A positive turn moves the barrel toward this cross product. If that points down, the sign is
    // flipped, so a positive elevation raises the barrel whichever way its axis was given.
    const float up = Dot(Cross(side, ahead), upright) < 0 ? -1.0f : 1.0f;
    headingPart->transform.SetLocalRotation(headingRest * Quaternion::AngleAxis(heading, headingAxis));
    elevationPart->transform.SetLocalRotation(elevationRest *
                                              Quaternion::AngleAxis(elevation * up, elevationAxis));
    SlideHome();
}

void TurretAim::SlideHome() {
    constexpr float SecondsHome = 0.09f, Unseen = 0.001f;
    if (recoil <= 0)
        return;
    const Transform& part = elevationPart->transform;
    // The place is worked out from the rest place each time, never from the last one, so the shift
    // cannot add up. The local rotation brings the barrel into the space of the parent, where
    // local positions count.
    elevationPart->transform.SetLocalPosition(elevationPlace -
                                              part.LocalRotation() * barrel.Normalized() * recoil);
    // Fades at the same pace at any frame rate: after 0.09 seconds about 37 percent is left. The
    // cut at the end is needed because the curve itself never reaches 0.
    recoil = recoil > Unseen ? recoil * std::exp(-FrameTime() / SecondsHome) : 0;
}
