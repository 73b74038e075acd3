/*
 * Answers questions about ways and steers the agents, with one WalkMesh for each kind of agent.
 * Queries get their mesh from Mesh, which first brings in ground of that kind that is still being
 * measured; a query may therefore wait, but doesn't miss ground that was announced. Obstacles lie
 * in two parallel lists, and changes to them are told to the meshes and to the ground still to
 * come. Animate runs the frame in a fixed order: expected ground, mesh updates, then the agents.
 */
#include "engine/paths/Paths.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/paths/Agent.h"
#include "engine/paths/WalkArea.h"

PerGame<Paths> Paths::instance;

namespace {

void RequireFinite(Vector3 point) {
    if (!point.IsFinite())
        throw std::invalid_argument("a path was asked for with a point that is no number");
}

}  // namespace

Path Paths::Find(Vector3 from, Vector3 to, const std::string& kind) {
    RequireFinite(from);
    RequireFinite(to);
    Path path;
    const WalkMesh* mesh = Mesh(kind);
    if (!mesh)
        return path;
    const MeshPoint start = mesh->Nearest(from, WalkMesh::Reach);
    MeshPoint end = mesh->Nearest(to, WalkMesh::Reach);
    std::vector<std::uint32_t> way;
    path.status = mesh->FindWay(start, end, way);
    if (path.status == PathStatus::None)
        return path;
    path.corners = mesh->Straighten(start.point, end.point, way);
    return path;
}

bool Paths::CanReach(Vector3 from, Vector3 to, const std::string& kind) {
    RequireFinite(from);
    RequireFinite(to);
    const WalkMesh* mesh = Mesh(kind);
    if (!mesh)
        return false;
    const MeshPoint start = mesh->Nearest(from, WalkMesh::Reach), end = mesh->Nearest(to, WalkMesh::Reach);
    return start && end && mesh->AreConnected(start.polygon, end.polygon);
}

std::optional<Vector3> Paths::NearestPoint(Vector3 point, float within, const std::string& kind) {
    RequireFinite(point);
    const WalkMesh* mesh = Mesh(kind);
    const MeshPoint nearest = mesh ? mesh->Nearest(point, Vector3::One * within) : MeshPoint();
    // The search has a limit for each axis, so what it finds can be too far off diagonally: 0.9 m
    // on all three axes are 1.56 m.
    if (!nearest || Distance(nearest.point, point) > within)
        return {};
    return nearest.point;
}

std::optional<GroundEdge> Paths::NearestEdge(Vector3 point, float within, const std::string& kind) {
    RequireFinite(point);
    const WalkMesh* mesh = Mesh(kind);
    const MeshPoint start = mesh ? mesh->Nearest(point, WalkMesh::Reach) : MeshPoint();
    if (!start)
        return {};
    GroundEdge edge;
    mesh->Query().findDistanceToWall(start.polygon, &start.point.x, within, &WalkMesh::everywhere,
                                     &edge.distance, &edge.point.x, &edge.normal.x);
    // Detour gives back the search radius as the distance when it meets no edge.
    if (edge.distance >= within)
        return {};
    return edge;
}

std::optional<GroundEdge> Paths::Ray(Vector3 from, Vector3 to, const std::string& kind) {
    RequireFinite(from);
    RequireFinite(to);
    const WalkMesh* mesh = Mesh(kind);
    const MeshPoint start = mesh ? mesh->Nearest(from, WalkMesh::Reach) : MeshPoint();
    if (!start)
        return {};
    dtPolyRef way[WalkMesh::LongestWay];
    dtRaycastHit hit{};
    hit.path = way;
    hit.maxPath = WalkMesh::LongestWay;
    mesh->Query().raycast(start.polygon, &start.point.x, &to.x, &WalkMesh::everywhere, 0, &hit);
    // A t of 1 or more means that the ray reached its end; Detour sets it to the largest float
    // when no wall is hit.
    if (hit.t >= 1 || hit.pathCount == 0)
        return {};
    GroundEdge edge;
    edge.point = Blend(start.point, to, hit.t);
    // The ray is followed on the ground plan only, so the blended height may be off on uneven
    // ground. The last polygon visited is where the ray was stopped, and gives the point its
    // height.
    mesh->Query().closestPointOnPoly(way[hit.pathCount - 1], &edge.point.x, &edge.point.x, nullptr);
    edge.normal = {hit.hitNormal[0], hit.hitNormal[1], hit.hitNormal[2]};
    edge.distance = Distance(start.point, edge.point);
    return edge;
}

WalkTriangles Paths::Shape(const std::string& kind) {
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
            const auto addPoint = [&](const float* point) {
                shape.points.push_back({point[0], point[1], point[2]});
            };
            // Detail triangles number the polygon's own corners first and its extra points after
            // them, so both are added in that order. In a polygon of 5 corners, index 6 is the
            // second extra point. Each triangle has four bytes, of which the last is no corner.
            for (int k = 0; k < polygon.vertCount; ++k)
                addPoint(&tile.verts[polygon.verts[k] * 3]);
            for (unsigned k = 0; k < detail.vertCount; ++k)
                addPoint(&tile.detailVerts[(detail.vertBase + k) * 3]);
            for (unsigned k = 0; k < detail.triCount; ++k)
                for (const int corner : {0, 1, 2})
                    shape.corners.push_back(
                        first + tile.detailTris[(detail.triBase + k) * 4 + static_cast<unsigned>(corner)]);
        }
    }
    shape.walkable.assign(shape.corners.size() / 3, 1);
    return shape;
}

WalkMesh* Paths::Mesh(const std::string& kind) {
    Settle(kind);
    const auto found = meshes.find(kind);
    return found == meshes.end() ? nullptr : found->second.get();
}

void Paths::Replace(const std::shared_ptr<const WalkGround>& old,
                    const std::shared_ptr<const WalkGround>& next) {
    WalkMesh* oldMesh = old ? Mesh(old->kind.name) : nullptr;
    WalkMesh* nextMesh = next ? Mesh(next->kind.name) : nullptr;
    // A mesh fits one set of measures. If those of `next` differ, the whole mesh is replaced,
    // which is allowed only while it has no other ground than `old`.
    if (nextMesh && nextMesh->Kind() != next->kind) {
        if (!nextMesh->HasOnly(old))
            throw std::runtime_error("there is other ground for agents of kind \"" + next->kind.name +
                                     "\", made for other measures");
        // Install destroys this mesh, so it must not be used below.
        if (oldMesh == nextMesh)
            oldMesh = nullptr;
        nextMesh = nullptr;
    }
    if (next && !nextMesh)
        nextMesh = &Install(std::make_unique<WalkMesh>(next->kind, blockers, workers));
    if (oldMesh && oldMesh != nextMesh)
        oldMesh->Replace(old, nullptr);
    if (nextMesh)
        nextMesh->Replace(oldMesh == nextMesh ? old : nullptr, next);
}

void Paths::Add(MeasuredGround measured) {
    // Beside other ground of this kind only the ground itself is added; otherwise the mesh that
    // was measured with it is taken over whole.
    if (const WalkMesh* mesh = Mesh(measured.ground->kind.name); mesh && !mesh->HasOnly(nullptr))
        Replace(nullptr, measured.ground);
    else
        Install(std::move(measured.mesh));
}

WalkMesh& Paths::Install(std::unique_ptr<WalkMesh> mesh) {
    std::unique_ptr<WalkMesh>& place = meshes[mesh->Kind().name];
    // The old mesh is destroyed below, so agents have to leave it first. For a new kind `place` is
    // null.
    for (Agent* agent : agents)
        if (place && agent->walker.Mesh() == place.get())
            agent->walker.Leave();
    mesh->Succeed(place.get(), blockers);
    place = std::move(mesh);
    return *place;
}

void Paths::Expect(WalkArea& area, std::future<MeasuredGround> ground) {
    expected.push_back({&area, std::move(ground), {}});
}

void Paths::Forget(const WalkArea& area) {
    std::erase_if(expected, [&](const Expected& one) { return one.area == &area; });
}

bool Paths::IsExpecting(const std::string& kind) const {
    return std::ranges::any_of(expected, [&](const Expected& one) { return one.area->kind.name == kind; });
}

void Paths::Settle(const std::string& kind) {
    if (expected.empty())
        return;
    const auto due = std::ranges::stable_partition(
        expected, [&](const Expected& one) { return one.area->kind.name != kind; });
    // They leave the list before they are received, because Mesh below calls Settle again, which
    // would otherwise find them once more.
    std::vector<Expected> taken(std::move_iterator(due.begin()), std::move_iterator(due.end()));
    expected.erase(due.begin(), due.end());
    for (Expected& one : taken) {
        one.area->Receive(std::move(one.ground));
        if (WalkMesh* mesh = Mesh(kind))
            for (const WalkBox& box : one.touched)
                mesh->Touch(box);
    }
}

void Paths::Touch(const WalkBox& box) {
    for (const auto& [kind, mesh] : meshes)
        mesh->Touch(box);
    for (Expected& one : expected)
        one.touched.push_back(box);
}

void Paths::Block(const Obstacle& obstacle, const Blocker& blocker) {
    // An obstacle has one entry at most. When it moves, the box it leaves is touched here, and the
    // one it enters below.
    Unblock(obstacle);
    obstacles.push_back(&obstacle);
    blockers.push_back(blocker);
    Touch(blocker.box);
}

void Paths::Unblock(const Obstacle& obstacle) {
    const auto found = std::ranges::find(obstacles, &obstacle);
    if (found == obstacles.end())
        return;
    const auto blocker = blockers.begin() + (found - obstacles.begin());
    const WalkBox box = blocker->box;
    obstacles.erase(found);
    blockers.erase(blocker);
    Touch(box);
}

void Paths::Animate() {
    if (!waitsForTiles && std::ranges::any_of(expected, [](const Expected& one) {
            return one.ground.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
        }))
        return;  // nobody can walk yet
    // Each round removes the entry in front and the others of its kind. The name is copied, since
    // Settle still uses it after the area has received its ground.
    while (!expected.empty())
        Settle(std::string(expected.front().area->kind.name));
    for (const auto& [kind, mesh] : meshes)
        mesh->Update(waitsForTiles);
    std::vector<Walker*> walkers;
    // Each stage runs over all agents before the next begins, so the crowd is steered as a whole,
    // in the order in which agents were added.
    for (Agent* agent : agents) {
        agent->Follow();
        walkers.push_back(&agent->walker);
    }
    crowd.Steer(walkers, Game::Current()->clock.FrameTime());
    for (Agent* agent : agents)
        agent->Lead();
}
