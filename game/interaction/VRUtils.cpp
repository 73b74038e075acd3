/*
 * Computes points on lines, cones, changes of space and turns from its arguments alone, except
 * that `GetConeDirection` also draws from the shared dice.
 */
#include "game/interaction/VRUtils.h"

#include <algorithm>

#include "engine/maths/Geometry.h"
#include "game/foundation/utilities/Dice.h"

namespace VRUtils {

Vector3 ClosestPointOnLine(Vector3 start, Vector3 end, Vector3 point) {
    return NearestOnSegment(start, end, point);
}

float TPositionBetweenPoints(Vector3 start, Vector3 end, Vector3 point) {
    // Also catches a line of no length, which would divide by zero below. From 0 to 4 along x, the
    // point (3, 4) is 5 away and gives 1, though its foot lies at 0.75.
    if (Dot(end - start, point - start) <= 0)
        return 0;
    return std::min(Distance(start, point) / Distance(start, end), 1.0f);
}

Vector3 GetConeDirection(Vector3 direction, float coneSize) {
    const Quaternion tilt = Quaternion::AngleAxis(dice->Float(0, coneSize), Vector3::Up);
    const Vector3 axis = direction.Normalized();
    return (Quaternion::AngleAxis(dice->Float(0, 360), axis) * tilt * axis).Normalized();
}

bool PositionWithinCone(Vector3 start, Vector3 direction, Vector3 target, float coneSize, float distance) {
    return Distance(start, target) <= distance && Angle(direction, target - start) < coneSize;
}

Vector3 TransformPoint(Vector3 position, Quaternion rotation, Vector3 scale, Vector3 local) {
    return position + rotation * local.Scaled(scale);
}

Vector3 InverseTransformPoint(Vector3 position, Quaternion rotation, Vector3 scale, Vector3 world) {
    // Undoes `TransformPoint` in reverse order; no part of the scale may be 0.
    return (rotation.Inverse() * (world - position)).Scaled({1 / scale.x, 1 / scale.y, 1 / scale.z});
}

Vector3 TurnOf(Quaternion rotation) {
    float degrees = 0;
    Vector3 axis;
    rotation.ToAngleAxis(degrees, axis);
    // A turn of 270 degrees becomes -90.
    return axis * (degrees > 180 ? degrees - 360 : degrees);
}

}  // namespace VRUtils
