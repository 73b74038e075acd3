#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/TriangleMesh.h"

/// The surface of a mesh. Where it has to be solid through and through, a tight hull takes its place: when
/// asked for, on bodies that forces move, and as a trigger.
class MeshCollider : public Collider {
public:
    static void Describe(ClassOf<MeshCollider>& it);

    const std::shared_ptr<const TriangleMesh>& Mesh() const { return mesh; }
    void SetMesh(std::shared_ptr<const TriangleMesh> triangles);
    void SetConvex(bool on);

    const TriangleMesh* Surface() const override;

private:
    std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale) override;
    bool NeedsHull() const { return isConvex || IsPushed() || IsTrigger(); }

    std::shared_ptr<const TriangleMesh> mesh;
    bool isConvex = false;
    /// What the present shape was made from.
    std::shared_ptr<const TriangleMesh> shaped;
};
