/*
 * Keeps a radius and a height in metres and makes Bullet's capsule from them when the base class
 * asks for a shape.
 */
#include "engine/physics/CapsuleCollider.h"

#include <btBulletCollisionCommon.h>

#include <algorithm>

#include "engine/classes/ClassOf.h"
#include "engine/physics/Finite.h"

void CapsuleCollider::Describe(ClassOf<CapsuleCollider>& it) {
    it.Inherits<Collider>();
    it.Field("radius", &CapsuleCollider::radius);
    it.Field("height", &CapsuleCollider::height);
}

void CapsuleCollider::SetRadius(float metres) {
    radius = Finite(*this, "radius", metres);
    Reshape();
}

void CapsuleCollider::SetHeight(float metres) {
    height = Finite(*this, "height", metres);
    Reshape();
}

std::unique_ptr<btCollisionShape> CapsuleCollider::MakeShape(Vector3 scale) {
    const float width = std::abs(radius) * std::max(std::abs(scale.x), std::abs(scale.z));
    // Bullet takes the straight part between the round ends: height 2 with radius 0.5 leaves 1.
    // Anything shorter than both ends becomes a ball.
    return std::make_unique<btCapsuleShape>(width, std::max(0.0f, std::abs(height * scale.y) - 2 * width));
}
