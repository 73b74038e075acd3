#pragma once

#include "engine/maths/Vector.h"

/// A rotation. `a * b` turns by b first, then by a: b is a turn inside a's frame.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quaternion Identity;

    /// Pitch about x, yaw about y, roll about z, in degrees: roll is applied first, yaw last.
    static Quaternion Euler(float pitch, float yaw, float roll);
    static Quaternion Euler(Vector3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    /// Turns +z to `forward` and +y as near to `up` as that allows; steady also when both are parallel.
    static Quaternion Look(Vector3 forward, Vector3 up = Vector3::Up);
    /// The shortest turn that takes one direction to another.
    static Quaternion FromTo(Vector3 from, Vector3 to);

    bool operator==(const Quaternion&) const = default;
    Quaternion operator*(Quaternion other) const;
    Vector3 operator*(Vector3 point) const;

    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;
    /// The angles that `Euler` takes, each from 0 to 360.
    Vector3 ToEuler() const;
    /// The turn as one angle (0 to 360) about one axis.
    void ToAngleAxis(float& degrees, Vector3& axis) const;

    Vector3 Right() const { return *this * Vector3::Right; }
    Vector3 Up() const { return *this * Vector3::Up; }
    Vector3 Forward() const { return *this * Vector3::Forward; }
};

inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

inline float Dot(Quaternion a, Quaternion b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
/// The angle of the turn between two rotations, 0 to 180 degrees.
float Angle(Quaternion a, Quaternion b);
/// Along the shortest way at an even speed; the share is kept within 0 and 1.
Quaternion Slerp(Quaternion a, Quaternion b, float share);
/// Cheaper than Slerp and nearly even: straight between both, then normalised.
Quaternion Blend(Quaternion a, Quaternion b, float share);
Quaternion TurnToward(Quaternion from, Quaternion to, float degrees);
/// "Is turned as it should be": a dot of at least 0.999999.
bool IsNear(Quaternion a, Quaternion b);
