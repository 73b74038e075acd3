/*
 * Builds a hull or the open surface from a mesh, and remembers which mesh the present shape came
 * from.
 */
#include "engine/physics/MeshCollider.h"

#include <btBulletCollisionCommon.h>

#include "engine/classes/ClassOf.h"

void MeshCollider::Describe(ClassOf<MeshCollider>& it) {
    it.Inherits<Collider>();
    it.Field("mesh", &MeshCollider::mesh);
    it.Field("convex", &MeshCollider::isConvex);
}

void MeshCollider::SetMesh(std::shared_ptr<const TriangleMesh> triangles) {
    mesh = std::move(triangles);
    Reshape();
}

void MeshCollider::SetConvex(bool on) {
    isConvex = on;
    Reshape();
}

const TriangleMesh* MeshCollider::Surface() const {
    // Triangle numbers mean nothing on a hull. SetMesh may have changed mesh already, so this
    // gives what the shape was made from.
    return NeedsHull() ? nullptr : shaped.get();
}

std::unique_ptr<btCollisionShape> MeshCollider::MakeShape(Vector3 scale) {
    shaped = mesh;
    if (!mesh)
        return std::make_unique<btEmptyShape>();
    return NeedsHull() ? mesh->MakeHull(scale) : mesh->MakeSurface(scale);
}
