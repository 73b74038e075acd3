#pragma once

#include "engine/maths/Quaternion.h"

/// Where a space lies in another one: three axes, which may be scaled and skewed, and an origin.
struct Matrix {
    Vector3 right = Vector3::Right;
    Vector3 up = Vector3::Up;
    Vector3 forward = Vector3::Forward;
    Vector3 origin;

    static Matrix Place(Vector3 position, Quaternion rotation, Vector3 scale);

    bool operator==(const Matrix&) const = default;
    /// The inner space's place, seen from outside this one.
    Matrix operator*(const Matrix& inner) const;
    Vector3 Point(Vector3 local) const { return Vector(local) + origin; }
    Vector3 Vector(Vector3 local) const { return right * local.x + up * local.y + forward * local.z; }
    /// The way back. Along an axis that is scaled to nothing everything lies at 0.
    Matrix Inverse() const;
};
