/*
 * Makes a ball for Bullet from one radius; a new radius takes effect through Reshape.
 */
#include "engine/physics/SphereCollider.h"

#include <btBulletCollisionCommon.h>

#include "engine/classes/ClassOf.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Finite.h"

void SphereCollider::Describe(ClassOf<SphereCollider>& it) {
    it.Inherits<Collider>();
    it.Field("radius", &SphereCollider::radius);
}

void SphereCollider::SetRadius(float metres) {
    radius = Finite(*this, "radius", metres);
    Reshape();
}

std::unique_ptr<btCollisionShape> SphereCollider::MakeShape(Vector3 scale) {
    const btVector3 size = ToBullet(scale).absolute();
    // Mirrored scales count by their size: radius 0.5 under the scale (-3, 1, 2) gives a ball of
    // 1.5.
    return std::make_unique<btSphereShape>(std::abs(radius) * size[size.maxAxis()]);
}
