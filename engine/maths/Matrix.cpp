/*
 * Builds, chains and reverses the mapping of a space given by three axis columns and an origin;
 * directions pass through the axes alone, points also get the origin added.
 */
#include "engine/maths/Matrix.h"

namespace {

/// What takes lengths along this axis back, if the others stand upright on it.
Vector3 Undone(Vector3 axis) {
    const float squared = axis.LengthSquared();
    return std::isnormal(squared) ? axis / squared : Vector3::Zero;
}

}  // namespace

Matrix Matrix::Place(Vector3 position, Quaternion rotation, Vector3 scale) {
    return {rotation.Right() * scale.x, rotation.Up() * scale.y, rotation.Forward() * scale.z, position};
}

Matrix Matrix::operator*(const Matrix& inner) const {
    return {Vector(inner.right), Vector(inner.up), Vector(inner.forward), Point(inner.origin)};
}

Matrix Matrix::Inverse() const {
    // Each cross product stands upright on two axes, so divided by the volume it reads off the
    // share of the third: a right of length 2 gives 0.5 back.
    Vector3 a = Cross(up, forward), b = Cross(forward, right), c = Cross(right, up);
    if (const float volume = Dot(right, a); std::isnormal(volume)) {
        a = a / volume;
        b = b / volume;
        c = c / volume;
    } else {
        a = Undone(right);
        b = Undone(up);
        c = Undone(forward);
    }
    Matrix back{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
    back.origin = -back.Vector(origin);
    return back;
}
