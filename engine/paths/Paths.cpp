#include "engine/paths/Paths.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/paths/Agent.h"

PerGame<Paths> Paths::instance;

namespace {

constexpr int MostCorners = 1024;
const dtQueryFilter everywhere;

void RequireFinite(Vector3 point) {
    if (!point.IsFinite())
        throw std::invalid_argument("a path was asked for with a point that is no number");
}

}  // namespace

float Path::Length() const {
    float length = 0;
    for (std::size_t i = 1; i < corners.size(); ++i)
        length += Distance(corners[i - 1], corners[i]);
    return length;
}

Path Paths::Find(Vector3 from, Vector3 to, const std::string& kind) {
    RequireFinite(from);
    RequireFinite(to);
    Path path;
    const WalkMesh* mesh = Mesh(kind);
    if (!mesh)
        return path;
    const MeshPoint start = mesh->Nearest(from, Reach);
    MeshPoint end = mesh->Nearest(to, Reach);
    std::vector<std::uint32_t> way;
    path.status = mesh->FindWay(start, end, way);
    if (path.status == PathStatus::None)
        return path;
    path.corners.resize(MostCorners);
    int count = 0;
    mesh->Query().findStraightPath(&start.point.x, &end.point.x, way.data(), static_cast<int>(way.size()),
                                   &path.corners[0].x, nullptr, nullptr, &count, MostCorners);
    path.corners.resize(static_cast<std::size_t>(count));
    return path;
}

bool Paths::CanReach(Vector3 from, Vector3 to, const std::string& kind) {
    RequireFinite(from);
    RequireFinite(to);
    const WalkMesh* mesh = Mesh(kind);
    if (!mesh)
        return false;
    const MeshPoint start = mesh->Nearest(from, Reach), end = mesh->Nearest(to, Reach);
    return start && end && mesh->AreConnected(start.polygon, end.polygon);
}

std::optional<Vector3> Paths::NearestPoint(Vector3 point, float within, const std::string& kind) {
    RequireFinite(point);
    const WalkMesh* mesh = Mesh(kind);
    const MeshPoint nearest = mesh ? mesh->Nearest(point, Vector3::One * within) : MeshPoint();
    if (!nearest || Distance(nearest.point, point) > within)
        return {};
    return nearest.point;
}

std::optional<GroundEdge> Paths::NearestEdge(Vector3 point, float within, const std::string& kind) {
    RequireFinite(point);
    const WalkMesh* mesh = Mesh(kind);
    const MeshPoint start = mesh ? mesh->Nearest(point, Reach) : MeshPoint();
    if (!start)
        return {};
    GroundEdge edge;
    mesh->Query().findDistanceToWall(start.polygon, &start.point.x, within, &everywhere, &edge.distance,
                                     &edge.point.x, &edge.normal.x);
    if (edge.distance >= within)
        return {};
    return edge;
}

std::optional<GroundEdge> Paths::Ray(Vector3 from, Vector3 to, const std::string& kind) {
    RequireFinite(from);
    RequireFinite(to);
    const WalkMesh* mesh = Mesh(kind);
    const MeshPoint start = mesh ? mesh->Nearest(from, Reach) : MeshPoint();
    if (!start)
        return {};
    std::vector<dtPolyRef> way(MostCorners);
    dtRaycastHit hit{};
    hit.path = way.data();
    hit.maxPath = MostCorners;
    mesh->Query().raycast(start.polygon, &start.point.x, &to.x, &everywhere, 0, &hit);
    if (hit.t >= 1 || hit.pathCount == 0)
        return {};
    GroundEdge edge;
    edge.point = Blend(start.point, to, hit.t);
    mesh->Query().closestPointOnPoly(way[static_cast<std::size_t>(hit.pathCount) - 1], &edge.point.x, &edge.point.x,
                                     nullptr);
    edge.normal = {hit.hitNormal[0], hit.hitNormal[1], hit.hitNormal[2]};
    edge.distance = Distance(start.point, edge.point);
    return edge;
}

WalkTriangles Paths::Shape(const std::string& kind) const {
    WalkTriangles shape;
    const WalkMesh* mesh = Mesh(kind);
    if (!mesh)
        return shape;
    const dtNavMesh& tiles = mesh->Tiles();
    for (int i = 0; i < tiles.getMaxTiles(); ++i) {
        const dtMeshTile& tile = *tiles.getTile(i);
        for (int j = 0; tile.header && j < tile.header->polyCount; ++j) {
            const dtPoly& polygon = tile.polys[j];
            const dtPolyDetail& detail = tile.detailMeshes[j];
            const auto first = static_cast<std::uint32_t>(shape.points.size());
            const auto addPoint = [&](const float* point) { shape.points.push_back({point[0], point[1], point[2]}); };
            for (int k = 0; k < polygon.vertCount; ++k)
                addPoint(&tile.verts[polygon.verts[k] * 3]);
            for (unsigned k = 0; k < detail.vertCount; ++k)
                addPoint(&tile.detailVerts[(detail.vertBase + k) * 3]);
            for (unsigned k = 0; k < detail.triCount; ++k)
                for (const int corner : {0, 1, 2})
                    shape.corners.push_back(first + tile.detailTris[(detail.triBase + k) * 4 + static_cast<unsigned>(corner)]);
        }
    }
    shape.walkable.assign(shape.corners.size() / 3, 1);
    return shape;
}

WalkMesh* Paths::Mesh(const std::string& kind) const {
    const auto found = meshes.find(kind);
    return found == meshes.end() ? nullptr : found->second.get();
}

void Paths::Add(const std::shared_ptr<const WalkGround>& ground) {
    std::unique_ptr<WalkMesh>& mesh = meshes[ground->kind.name];
    if (mesh && mesh->Kind() != ground->kind) {
        if (!mesh->IsEmpty())
            throw std::runtime_error("there is other ground for agents of kind \"" + ground->kind.name +
                                     "\", made for other measures");
        for (Agent* agent : agents)
            if (agent->walker.Mesh() == mesh.get())
                agent->walker.Leave();
        mesh.reset();
    }
    if (!mesh)
        mesh = std::make_unique<WalkMesh>(ground->kind, blockers, workers);
    mesh->Add(ground);
}

void Paths::Remove(const std::shared_ptr<const WalkGround>& ground) {
    if (WalkMesh* mesh = Mesh(ground->kind.name))
        mesh->Remove(ground);
}

void Paths::Block(const Obstacle& obstacle, const Blocker& blocker) {
    Unblock(obstacle);
    obstacles.push_back(&obstacle);
    blockers.push_back(blocker);
    for (const auto& [kind, mesh] : meshes)
        mesh->Touch(blocker.box);
}

void Paths::Unblock(const Obstacle& obstacle) {
    const auto found = std::ranges::find(obstacles, &obstacle);
    if (found == obstacles.end())
        return;
    const auto blocker = blockers.begin() + (found - obstacles.begin());
    const Box box = blocker->box;
    obstacles.erase(found);
    blockers.erase(blocker);
    for (const auto& [kind, mesh] : meshes)
        mesh->Touch(box);
}

void Paths::Animate() {
    for (const auto& [kind, mesh] : meshes)
        mesh->Update();
    std::vector<Walker*> walkers;
    for (Agent* agent : agents) {
        agent->Follow();
        walkers.push_back(&agent->walker);
    }
    crowd.Steer(walkers, Game::Current()->clock.FrameTime());
    for (Agent* agent : agents)
        agent->Lead();
}
