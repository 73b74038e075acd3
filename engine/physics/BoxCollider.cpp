/*
 * Makes a Bullet box from a size in the object's space and the scale it is asked for.
 */
#include "engine/physics/BoxCollider.h"

#include <btBulletCollisionCommon.h>

#include <algorithm>

#include "engine/classes/ClassOf.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Finite.h"

namespace {

constexpr float EdgeRounding = 0.01f;

}  // namespace

void BoxCollider::Describe(ClassOf<BoxCollider>& it) {
    it.Inherits<Collider>();
    it.Field("size", &BoxCollider::size);
}

void BoxCollider::SetSize(Vector3 extent) {
    size = Finite(*this, "size", extent);
    Reshape();
}

std::unique_ptr<btCollisionShape> BoxCollider::MakeShape(Vector3 scale) {
    // Bullet wants half of each side, and a mirroring scale must not make it negative: size 1 at
    // scale -2 gives 1.
    auto box = std::make_unique<btBoxShape>(ToBullet(size.Scaled(scale)).absolute() / 2);
    // Bullet rounds the edges by its margin, which is wide.
    box->setMargin(std::min(box->getMargin(), EdgeRounding));
    return box;
}
