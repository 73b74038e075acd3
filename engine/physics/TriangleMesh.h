#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/classes/Types.h"
#include "engine/models/ModelAsset.h"
#include "engine/physics/TriangleTree.h"

class btBvhTriangleMeshShape;
class btCollisionShape;
class btTriangleIndexVertexArray;
template <class T>
class SideTask;

/// A surface of triangles that things can hit. Any number of colliders can share one. It is made ready for
/// fast queries beside the game; the first of them waits for that.
class TriangleMesh {
public:
    /// Three corners a triangle; the side that is hit is where `Cross(second - first, third - first)` points.
    /// Throws when a corner or a position is wrong. A surface that is bent again and again is ready at once
    /// if it is told how it was before.
    TriangleMesh(std::vector<Vector3> positions, std::vector<std::uint32_t> corners,
                 std::vector<Vector2> texturePlaces = {}, const TriangleMesh* before = nullptr);
    ~TriangleMesh();
    TriangleMesh(const TriangleMesh&) = delete;

    const std::vector<Vector3>& Positions() const { return positions; }
    const std::vector<std::uint32_t>& Corners() const { return corners; }
    std::size_t TriangleCount() const { return corners.size() / 3; }
    /// What a ray in the mesh's own space meets.
    const TriangleTree& Tree() const;
    Vector3 Normal(int triangle) const;
    /// The place on the texture, for a point on a triangle; zero when the mesh has none.
    Vector2 TexturePlace(int triangle, Vector3 point) const;

    // For colliders; the surface must not outlive the mesh.
    std::unique_ptr<btCollisionShape> MakeSurface(Vector3 scale) const;
    std::unique_ptr<btCollisionShape> MakeHull(Vector3 scale) const;

private:
    class LateSurface;

    Vector3 Corner(int triangle, int corner) const;
    void Check() const;

    std::vector<Vector3> positions;
    std::vector<std::uint32_t> corners;
    std::vector<Vector2> texturePlaces;
    std::unique_ptr<btTriangleIndexVertexArray> triangles;
    std::unique_ptr<btBvhTriangleMeshShape> surface;
    mutable std::optional<TriangleTree> tree;
    /// Sorts the triangles for both.
    mutable std::unique_ptr<SideTask<TriangleTree>> sorting;
};

/// Of a model's finest level. All who ask for one model share it. Throws when it can't be read.
std::shared_ptr<const TriangleMesh> SurfaceOf(const ModelAsset& model);

/// Content names a model, such as "dunes". All colliders of one model share its mesh, and so do their copies.
template <>
struct TypeFor<std::shared_ptr<const TriangleMesh>> : ReferenceType {
    std::string Name() const override { return "mesh"; }
    void Read(void* value, const Json& json, Reader& reader) const override;
    void Copy(void* to, const void* from) const override;
};
