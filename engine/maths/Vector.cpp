/*
 * Measures, blends, moves and compares vectors; angles are taken between normalised directions,
 * and a vector too short to normalise becomes zero.
 */
#include "engine/maths/Vector.h"

#include "engine/maths/Numbers.h"

Vector3 Vector3::Normalized() const {
    const float length = Length();
    return length > 1e-12f ? *this / length : Zero;
}

Vector3 Blend(Vector3 a, Vector3 b, float share) {
    return {Blend(a.x, b.x, share), Blend(a.y, b.y, share), Blend(a.z, b.z, share)};
}

Vector3 MoveToward(Vector3 from, Vector3 to, float distance) {
    const Vector3 way = to - from;
    const float length = way.Length();
    return length <= distance || length == 0 ? to : from + way * (distance / length);
}

float Angle(Vector3 a, Vector3 b) {
    const Vector3 from = a.Normalized(), to = b.Normalized();
    // The arctangent of sine and cosine stays precise near 0 and 180 degrees, where an arccosine
    // loses its digits.
    return std::atan2(Cross(from, to).Length(), Dot(from, to)) * ToDegrees;
}

float SignedAngle(Vector3 a, Vector3 b, Vector3 axis) {
    return Dot(Cross(a, b), axis) < 0 ? -Angle(a, b) : Angle(a, b);
}

bool IsNear(Vector3 a, Vector3 b) {
    // Compares squares: 1e-10 means at most 1e-5 apart.
    return (a - b).LengthSquared() <= 1e-10f;
}
