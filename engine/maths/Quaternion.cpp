/*
 * Builds rotations from angles, axes and directions, chains and applies them, reads them back as
 * angles and moves from one to another. The arithmetic expects unit length, so AngleAxis, Look and
 * FromTo normalise their directions first. A quaternion and its negative are the same rotation,
 * which Angle, IsNear, Blend and Slerp allow for.
 */
#include "engine/maths/Quaternion.h"

#include <algorithm>

#include "engine/maths/Numbers.h"

namespace {

float Turned0To360(float radians) {
    return Repeat(radians * ToDegrees, 360);
}

/// The rotation whose columns are these three perpendicular directions.
Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
    // Each branch takes the root for a component that is at least one half. As s is four times
    // that component, the divisions never come near 0; no turn at all gives trace 3, s 4 and w 1.
    const float trace = right.x + up.y + forward.z;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    }
    if (right.x >= up.y && right.x >= forward.z) {
        const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
        return {s / 4, (right.y + up.x) / s, (right.z + forward.x) / s, (up.z - forward.y) / s};
    }
    if (up.y > forward.z) {
        const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
        return {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
    }
    const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
    return {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
}

}  // namespace

Quaternion Quaternion::Euler(float pitch, float yaw, float roll) {
    return AngleAxis(yaw, Vector3::Up) * AngleAxis(pitch, Vector3::Right) * AngleAxis(roll, Vector3::Forward);
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    const Vector3 unit = axis.Normalized();
    if (unit == Vector3::Zero)
        return Identity;
    const float half = degrees * ToRadians / 2;
    const float sine = std::sin(half);
    return {unit.x * sine, unit.y * sine, unit.z * sine, std::cos(half)};
}

Quaternion Quaternion::Look(Vector3 forward, Vector3 up) {
    const Vector3 ahead = forward.Normalized();
    if (ahead == Vector3::Zero)
        return Identity;
    // The length of this product is the sine of the angle between both, so the limit below is
    // reached at about 0.06 degrees.
    const Vector3 right = Cross(up.Normalized(), ahead);
    // Nearly parallel directions leave the roll to rounding errors, so it is given up altogether.
    if (right.LengthSquared() < 1e-6f)
        return FromTo(Vector3::Forward, ahead);
    const Vector3 unit = right.Normalized();
    return FromAxes(unit, Cross(ahead, unit), ahead);
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
    const Vector3 a = from.Normalized(), b = to.Normalized();
    if (a == Vector3::Zero || b == Vector3::Zero)
        return Identity;
    // The same as 1 + Dot(a, b), which has no digits left for nearly opposite directions.
    const float cosine = (a + b).LengthSquared() / 2;
    // Cross product and 1 + cosine are the wanted quaternion times twice the cosine of half the
    // angle, so normalising does the halving: for a right angle, axis length 1 and cosine 1 become
    // 0.707 each.
    if (cosine > 1e-8f) {
        const Vector3 axis = Cross(a, b);
        return Quaternion{axis.x, axis.y, axis.z, cosine}.Normalized();
    }
    // Half a turn can go any way; about the upright axis what stands stays standing.
    const Vector3 upright = Vector3::Up - a * a.y;
    return AngleAxis(180, upright.LengthSquared() > 1e-6f ? upright : Vector3::Right);
}

Quaternion Quaternion::operator*(Quaternion o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x,
            w * o.z + x * o.y - y * o.x + z * o.w, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vector3 Quaternion::operator*(Vector3 point) const {
    const Vector3 axis{x, y, z};
    const Vector3 turned = Cross(axis, point) * 2;
    return point + turned * w + Cross(axis, turned);
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    return length > 1e-12f ? Quaternion{x / length, y / length, z / length, w / length} : Identity;
}

Vector3 Quaternion::ToEuler() const {
    // Sum and difference of yaw and roll can be read off separately, and precisely at every pitch.
    float halfSum = std::atan2(y + z, w - x), halfDifference = std::atan2(y - z, w + x);
    const float fromTop = std::hypot(y + z, w - x), fromBottom = std::hypot(y - z, w + x);
    // Looking straight down or up, yaw and roll turn about the same axis: yaw takes it all.
    if (fromTop < 1e-5f)
        halfSum = halfDifference;
    else if (fromBottom < 1e-5f)
        halfDifference = halfSum;
    // Both lengths are sine and cosine of 45 degrees less half the pitch, equally scaled: a pitch
    // of -30 gives 60, then 90 - 120, wrapped to 330. Where yaw takes it all, the halves are equal
    // and roll becomes 0.
    return {Turned0To360(Pi / 2 - 2 * std::atan2(fromTop, fromBottom)),
            Turned0To360(halfSum + halfDifference), Turned0To360(halfSum - halfDifference)};
}

void Quaternion::ToAngleAxis(float& degrees, Vector3& axis) const {
    const Vector3 part{x, y, z};
    degrees = 2 * std::atan2(part.Length(), w) * ToDegrees;
    axis = part.LengthSquared() > 1e-12f ? part.Normalized() : Vector3::Right;
}

float Angle(Quaternion a, Quaternion b) {
    const Quaternion turn = a.Inverse() * b;
    // The sign of w is dropped, or a turn of 10 degrees stored negated would count as 350.
    return 2 * std::atan2(Vector3{turn.x, turn.y, turn.z}.Length(), std::abs(turn.w)) * ToDegrees;
}

Quaternion Blend(Quaternion a, Quaternion b, float share) {
    const float t = std::clamp(share, 0.0f, 1.0f);
    const float u = Dot(a, b) < 0 ? -t : t;
    return Quaternion{a.x * (1 - t) + b.x * u, a.y * (1 - t) + b.y * u, a.z * (1 - t) + b.z * u,
                      a.w * (1 - t) + b.w * u}
        .Normalized();
}

Quaternion Slerp(Quaternion a, Quaternion b, float share) {
    const float t = std::clamp(share, 0.0f, 1.0f);
    const float dot = Dot(a, b);
    // Within about 3.6 degrees of turn the sine below comes close to 0, and rounding could push
    // the dot past 1, where acos has no result.
    if (std::abs(dot) > 0.9995f)
        return Blend(a, b, t);
    const float angle = std::acos(std::abs(dot));
    const float one = std::sin((1 - t) * angle) / std::sin(angle);
    // Takes the sign of the dot, which flips b to the short way.
    const float other = std::copysign(std::sin(t * angle) / std::sin(angle), dot);
    return {a.x * one + b.x * other, a.y * one + b.y * other, a.z * one + b.z * other,
            a.w * one + b.w * other};
}

Quaternion TurnToward(Quaternion from, Quaternion to, float degrees) {
    const float angle = Angle(from, to);
    // With 90 degrees to go and 30 allowed the share is a third; the last step returns the target
    // itself, free of rounding.
    return angle <= degrees || angle == 0 ? to : Slerp(from, to, degrees / angle);
}

bool IsNear(Quaternion a, Quaternion b) {
    // The dot is the cosine of half the turn, so this allows about 0.16 degrees.
    return std::abs(Dot(a, b)) >= 0.999999f;
}
