#include "engine/maths/Matrix.h"

Matrix Matrix::Place(Vector3 position, Quaternion rotation, Vector3 scale) {
    return {rotation.Right() * scale.x, rotation.Up() * scale.y, rotation.Forward() * scale.z, position};
}

Matrix Matrix::operator*(const Matrix& inner) const {
    return {Vector(inner.right), Vector(inner.up), Vector(inner.forward), Point(inner.origin)};
}

Matrix Matrix::Inverse() const {
    const Vector3 a = Cross(up, forward), b = Cross(forward, right), c = Cross(right, up);
    const float volume = Dot(right, a);
    const float factor = volume != 0 ? 1 / volume : 0;
    Matrix back{Vector3{a.x, b.x, c.x} * factor, Vector3{a.y, b.y, c.y} * factor,
                Vector3{a.z, b.z, c.z} * factor, {}};
    back.origin = -back.Vector(origin);
    return back;
}
