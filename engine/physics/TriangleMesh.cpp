/*
 * Keeps the triangles of a mesh once and searches them in two ways: with Bullet's own tree for
 * contacts and with a TriangleTree for rays. The constructor checks the arrays, lets Bullet look
 * into them and starts a side task that builds both trees. Tree() fetches the result when it is
 * first needed, and LateSurface goes through it before Bullet visits triangles. SurfaceOf hands
 * out one shared mesh for each model name, also to fields read from content.
 */
#include "engine/physics/TriangleMesh.h"

#include <BulletCollision/CollisionShapes/btShapeHull.h>
#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <map>
#include <stdexcept>
#include <tuple>

#include "engine/PerGame.h"
#include "engine/content/Content.h"
#include "engine/models/ModelAsset.h"
#include "engine/models/ModelFile.h"
#include "engine/physics/Bullet.h"
#include "engine/time/SideTask.h"

namespace {

/// More triangles than Bullet can number.
constexpr std::size_t TooMany = 1 << 21;
/// Hulls grow by this much around their points.
constexpr float HullMargin = 0.002f;

// These pointers own their meshes, so a mesh stays loaded after its last collider is gone.
PerGame<std::map<std::string, std::shared_ptr<const TriangleMesh>>> surfaces;

}  // namespace

std::shared_ptr<const TriangleMesh> SurfaceOf(const ModelAsset& model) {
    // The reference stays valid because a map doesn't move its entries. If reading throws, the
    // entry stays empty and the next call tries again.
    std::shared_ptr<const TriangleMesh>& surface = (*surfaces)[model.name];
    if (!surface) {
        Mesh mesh = ReadModelShape(Game::Current()->content.PathOf(model.File()));
        surface = std::make_shared<const TriangleMesh>(std::move(mesh.positions), std::move(mesh.corners),
                                                       std::move(mesh.texturePlaces));
    }
    return surface;
}

/// Bullet asks it for its triangles only when something comes near.
class TriangleMesh::LateSurface : public btBvhTriangleMeshShape {
public:
    // The last argument keeps Bullet from building its tree here; that is left to the side task or
    // the first contact.
    LateSurface(const TriangleMesh& mesh, btTriangleIndexVertexArray& triangles)
        : btBvhTriangleMeshShape(&triangles, true, false), mesh(mesh) {
        setMargin(0);
    }

private:
    // The scaled shapes from MakeSurface pass their searches on to this, so here is where a
    // collision waits for an unfinished side task.
    void processAllTriangles(btTriangleCallback* callback, const btVector3& low,
                             const btVector3& high) const override {
        // This must come first: until the task is done it may still be writing the very tree that
        // the next line looks for.
        std::ignore = mesh.Tree();
        // Missing only for a mesh made from an earlier one, whose constructor starts no task.
        if (!mesh.surface->getOptimizedBvh())
            mesh.surface->buildOptimizedBvh();
        btBvhTriangleMeshShape::processAllTriangles(callback, low, high);
    }

    const TriangleMesh& mesh;
};

TriangleMesh::TriangleMesh(std::vector<Vector3> positionsGiven, std::vector<std::uint32_t> cornersGiven,
                           std::vector<Vector2> texturePlacesGiven, const TriangleMesh* before)
    : positions(std::move(positionsGiven)),
      corners(std::move(cornersGiven)),
      texturePlaces(std::move(texturePlacesGiven)) {
    // Has to come before the corners are used as indices below.
    Check();
    // Without triangles there is no surface, and MakeSurface and MakeHull give empty shapes
    // instead.
    if (corners.empty()) {
        tree.emplace(positions, corners);
        return;
    }
    Bounds bounds{positions[corners[0]], positions[corners[0]]};
    for (const std::uint32_t corner : corners)
        bounds = bounds.Joined({positions[corner], positions[corner]});
    // Bullet keeps pointers into both vectors and copies nothing, so neither may change or move
    // while the surface exists.
    triangles = std::make_unique<btTriangleIndexVertexArray>(
        static_cast<int>(TriangleCount()), reinterpret_cast<int*>(corners.data()), 3 * sizeof(int),
        static_cast<int>(positions.size()), &positions.front().x, sizeof(Vector3));
    // Has to be set before the surface is made, as Bullet's constructor would otherwise work out
    // the bounds from all triangles.
    triangles->setPremadeAabb(ToBullet(bounds.low), ToBullet(bounds.high));
    surface = std::make_unique<LateSurface>(*this, *triangles);
    // With the same corners the old tree needs just new bounds, which is far quicker than sorting
    // anew. Asking for the old tree waits if its own task still runs.
    if (before && before->corners == corners) {
        tree = before->Tree().Bent(positions, corners);
        return;
    }
    // The task uses the arrays and the surface through this. As sorting is the last member, it is
    // destroyed before them.
    sorting = std::make_unique<SideTask<TriangleTree>>([this] {
        surface->buildOptimizedBvh();
        return TriangleTree(positions, corners);
    });
}

void TriangleMesh::Check() const {
    if (!std::ranges::all_of(positions, &Vector3::IsFinite))
        throw std::invalid_argument("a mesh has a position that is not finite");
    // The count must stay below TooMany: 2097151 triangles pass, 2097152 don't.
    if (corners.size() % 3 != 0 || corners.size() / 3 >= TooMany ||
        std::ranges::any_of(corners, [this](std::uint32_t corner) { return corner >= positions.size(); }))
        throw std::invalid_argument("a mesh has wrong corners");
    if (!texturePlaces.empty() && texturePlaces.size() != positions.size())
        throw std::invalid_argument("a mesh needs as many texture places as positions, or none");
}

TriangleMesh::~TriangleMesh() = default;

const TriangleTree& TriangleMesh::Tree() const {
    // The constructor leaves either a tree or a task, so without a tree there is a task to take it
    // from. That happens once; later calls return the kept tree.
    if (!tree) {
        tree = sorting->Take();
        sorting.reset();
    }
    return *tree;
}

Vector3 TriangleMesh::Corner(int triangle, int corner) const {
    return positions[corners[static_cast<std::size_t>(triangle * 3 + corner)]];
}

Vector3 TriangleMesh::Normal(int triangle) const {
    const Vector3 first = Corner(triangle, 0);
    return Cross(Corner(triangle, 1) - first, Corner(triangle, 2) - first).Normalized();
}

Vector2 TriangleMesh::TexturePlace(int triangle, Vector3 point) const {
    if (texturePlaces.empty())
        return {};
    // Each corner weighs as much as the part of the triangle that lies opposite.
    const Vector3 a = Corner(triangle, 0), b = Corner(triangle, 1), c = Corner(triangle, 2);
    // The length of normal is twice the triangle's area. Dividing by its square turns the products
    // below into shares of the area. A triangle without area has no such shares and gives zero.
    const Vector3 normal = Cross(b - a, c - a);
    const float whole = normal.LengthSquared();
    if (whole == 0)
        return {};
    // For corners (0, 0), (1, 0), (0, 1) and the point (0.25, 0.5), ofB is 0.25 and ofC 0.5, which
    // leaves 0.25 for the first corner. A distance from the plane doesn't change them, since it is
    // at right angles to what is measured.
    const float ofB = Dot(Cross(point - a, c - a), normal) / whole,
                ofC = Dot(Cross(b - a, point - a), normal) / whole;
    const std::uint32_t* at = &corners[static_cast<std::size_t>(triangle * 3)];
    return texturePlaces[at[0]] * (1 - ofB - ofC) + texturePlaces[at[1]] * ofB + texturePlaces[at[2]] * ofC;
}

std::unique_ptr<btCollisionShape> TriangleMesh::MakeSurface(Vector3 scale) const {
    if (!surface)
        return std::make_unique<btEmptyShape>();
    // Just a scaled view of the one surface, so colliders of different scales share its tree.
    return std::make_unique<btScaledBvhTriangleMeshShape>(surface.get(), ToBullet(scale));
}

std::unique_ptr<btCollisionShape> TriangleMesh::MakeHull(Vector3 scale) const {
    if (!surface)
        return std::make_unique<btEmptyShape>();
    btConvexHullShape all(&positions.front().x, static_cast<int>(positions.size()), sizeof(Vector3));
    all.setMargin(0);
    // A few points span nearly the same. A flat mesh has no inside to be reduced.
    btShapeHull reduced(&all);
    const bool isReduced = reduced.buildHull(0);
    // These points belong to the two local shapes, so they must be copied into the new one before
    // the method ends.
    const btVector3* const points = isReduced ? reduced.getVertexPointer() : all.getUnscaledPoints();
    auto shape = std::make_unique<btConvexHullShape>();
    // The scale goes into the points themselves. Passing false puts off the bounds, which are then
    // worked out once after the loop.
    for (int i = 0; i < (isReduced ? reduced.numVertices() : all.getNumPoints()); ++i)
        shape->addPoint(points[i] * ToBullet(scale), false);
    shape->recalcLocalAabb();
    shape->setMargin(HullMargin);
    // Faces and edges are derived from the points, so this needs all of them in place.
    shape->initializePolyhedralFeatures();
    return shape;
}

void TypeFor<std::shared_ptr<const TriangleMesh>>::Read(void* value, const Json& json, Reader& reader) const {
    ModelAsset model;
    TypeOf<ModelAsset>().Read(&model, json, reader);
    // Without a model or its file the value stays as it was.
    if (model.IsNone() || !reader.HasFile(model.File()))
        return;
    try {
        *static_cast<std::shared_ptr<const TriangleMesh>*>(value) = SurfaceOf(model);
    } catch (const std::exception& error) {
        // A broken model becomes a report of the reader, so one bad file doesn't stop the rest
        // from being read.
        reader.Report(error.what());
    }
}

void TypeFor<std::shared_ptr<const TriangleMesh>>::Copy(void* to, const void* from) const {
    using Shared = std::shared_ptr<const TriangleMesh>;
    *static_cast<Shared*>(to) = *static_cast<const Shared*>(from);
}
