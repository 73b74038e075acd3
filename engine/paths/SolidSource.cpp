/*
 * Appends a collider's surface to a shared triangle list: boxes and meshes keep their own shape,
 * and each branch calls Close after its geometry.
 */
#include "engine/paths/SolidSource.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"

void SolidSource::AddTriangles(WalkTriangles& all) const {
    const Matrix& place = collider.transform.World();
    if (const auto* box = dynamic_cast<const BoxCollider*>(&collider)) {
        all.AddBox(place, box->Centre(), box->Size());
        all.Close(place, true);
    } else if (const auto* solid = dynamic_cast<const MeshCollider*>(&collider); solid && solid->Mesh()) {
        // Taken before any point is added, since mesh corners count from zero: with 8 points
        // present, corner 2 becomes 10.
        const auto first = static_cast<std::uint32_t>(all.points.size());
        for (const Vector3 point : solid->Mesh()->Positions())
            all.points.push_back(place.Point(solid->Centre() + point));
        for (const std::uint32_t corner : solid->Mesh()->Corners())
            all.corners.push_back(first + corner);
        all.Close(place, true);
    } else {
        // Also reached by a mesh collider without a mesh. These bounds are already in world space,
        // hence the default matrix.
        const Bounds bounds = collider.WorldBounds();
        all.AddBox(Matrix(), bounds.Centre(), bounds.Size());
        all.Close(Matrix(), false);
    }
}
