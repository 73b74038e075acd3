#pragma once

#include <cmath>

/// A point, direction or extent on the flat: panels, maps, sticks.
struct Vector2 {
    float x = 0, y = 0;

    bool operator==(const Vector2&) const = default;
    Vector2 operator+(Vector2 other) const { return {x + other.x, y + other.y}; }
    Vector2 operator-(Vector2 other) const { return {x - other.x, y - other.y}; }
    Vector2 operator-() const { return {-x, -y}; }
    Vector2 operator*(float factor) const { return {x * factor, y * factor}; }
    Vector2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
    Vector2& operator+=(Vector2 other) { return *this = *this + other; }
    Vector2& operator-=(Vector2 other) { return *this = *this - other; }
    Vector2& operator*=(float factor) { return *this = *this * factor; }

    float Length() const { return std::sqrt(x * x + y * y); }
};

/// A point, direction or extent in the world: x right, y up, z forward, in metres.
struct Vector3 {
    float x = 0, y = 0, z = 0;

    static const Vector3 Zero, One, Right, Up, Forward;

    bool operator==(const Vector3&) const = default;
    Vector3 operator+(Vector3 other) const { return {x + other.x, y + other.y, z + other.z}; }
    Vector3 operator-(Vector3 other) const { return {x - other.x, y - other.y, z - other.z}; }
    Vector3 operator-() const { return {-x, -y, -z}; }
    Vector3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
    Vector3 operator/(float divisor) const { return {x / divisor, y / divisor, z / divisor}; }
    Vector3& operator+=(Vector3 other) { return *this = *this + other; }
    Vector3& operator-=(Vector3 other) { return *this = *this - other; }
    Vector3& operator*=(float factor) { return *this = *this * factor; }

    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    float LengthSquared() const { return x * x + y * y + z * z; }
    /// This direction with length 1, or zero when there is hardly any length.
    Vector3 Normalized() const;
    /// The same point or direction with its height taken out.
    Vector3 Flat() const { return {x, 0, z}; }
    /// Each part multiplied by its counterpart, as scales are.
    Vector3 Scaled(Vector3 by) const { return {x * by.x, y * by.y, z * by.z}; }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }
};

inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};

inline Vector3 operator*(float factor, Vector3 vector) {
    return vector * factor;
}

inline float Dot(Vector3 a, Vector3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vector3 a, Vector3 b) {
    return (a - b).Length();
}
/// Between a (0) and b (1); the share is kept within 0 and 1.
Vector3 Blend(Vector3 a, Vector3 b, float share);
/// From one point toward another by at most `distance`.
Vector3 MoveToward(Vector3 from, Vector3 to, float distance);
/// The unsigned angle between two directions, 0 to 180 degrees.
float Angle(Vector3 a, Vector3 b);
/// The angle from a to b about an axis, -180 to 180 degrees, positive as a positive turn about the axis.
float SignedAngle(Vector3 a, Vector3 b, Vector3 axis);
/// "Is at its place": equal within 1e-5 m.
bool IsNear(Vector3 a, Vector3 b);
