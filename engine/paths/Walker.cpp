#include "engine/paths/Walker.h"

#include <recastnavigation/DetourLocalBoundary.h>
#include <recastnavigation/DetourObstacleAvoidance.h>
#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourPathCorridor.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/paths/Paths.h"

namespace {

/// A goal counts as reached from this far.
constexpr float Close = 0.02f;
/// The bends of its way that a walker looks ahead for.
constexpr int CornersAhead = 4;
/// In radii.
constexpr float WallRange = 6, StraighteningRange = 30;

const dtQueryFilter everywhere;

}  // namespace

Walker::Walker() : way(std::make_unique<dtPathCorridor>()), walls(std::make_unique<dtLocalBoundary>()) {
    way->init(WalkMesh::LongestWay + 1);
}

Walker::~Walker() = default;

void Walker::Place(const WalkMesh& on, const MeshPoint& point) {
    const bool keepsGoal = mesh == &on && version == on.Version() && goal;
    mesh = &on;
    version = on.Version();
    place = point;
    velocity = desiredVelocity = {};
    walls->reset();
    if (keepsGoal) {
        way->reset(place.polygon, &place.point.x);
        needsWay = true;
        hasArrived = false;
    } else {
        ClearGoal();
    }
}

void Walker::Leave() {
    mesh = nullptr;
    velocity = desiredVelocity = {};
    ClearGoal();
}

void Walker::MoveTo(Vector3 point, int worker) {
    if (!Refresh(worker))
        return;
    way->movePosition(&point.x, &mesh->Query(worker), &everywhere);
    place = {way->getFirstPoly(), {way->getPos()[0], way->getPos()[1], way->getPos()[2]}};
}

bool Walker::SetGoal(Vector3 point) {
    if (!Refresh(0))
        return false;
    // Some ask for the same in every frame.
    if (goal && point == wanted)
        return true;
    const MeshPoint found = mesh->Nearest(point, Paths::Reach);
    if (!found)
        return false;
    wanted = point;
    goal = found;
    hasArrived = false;
    // Who follows another one needn't look for a whole new way at each of its steps.
    const bool isSmallStep = Distance(found.point, plannedGoal) < Distance(found.point, place.point) * 0.1f;
    if (status == PathStatus::Complete && !needsWay && isSmallStep &&
        way->moveTargetPosition(&found.point.x, &mesh->Query(), &everywhere) &&
        dtVdist(way->getTarget(), &found.point.x) < Close)
        return true;
    needsWay = true;
    return true;
}

void Walker::ClearGoal() {
    goal = {};
    status = PathStatus::None;
    needsWay = hasArrived = false;
    way->reset(place.polygon, &place.point.x);
}

PathStatus Walker::Status() {
    if (!Refresh(0))
        return PathStatus::None;
    if (needsWay)
        Plan(0);
    return status;
}

std::vector<Vector3> Walker::Corners() {
    if (Status() == PathStatus::None)
        return {};
    std::vector<Vector3> corners(WalkMesh::LongestWay);
    int count = 0;
    mesh->Query().findStraightPath(way->getPos(), way->getTarget(), way->getPath(), way->getPathCount(), &corners[0].x,
                                   nullptr, nullptr, &count, static_cast<int>(corners.size()));
    corners.resize(static_cast<std::size_t>(count));
    return corners;
}

float Walker::RemainingDistance() {
    const float length = Path{Status(), Corners()}.Length();
    return length <= Close ? 0 : length;
}

bool Walker::Refresh(int worker) {
    if (!mesh || version == mesh->Version())
        return mesh;
    version = mesh->Version();
    if (!mesh->IsValid(place.polygon)) {
        place = mesh->Nearest(place.point, Paths::Reach, worker);
        if (!place) {
            Leave();
            return false;
        }
    }
    walls->reset();
    way->reset(place.polygon, &place.point.x);
    if (goal) {
        goal = mesh->Nearest(wanted, Paths::Reach, worker);
        needsWay = true;
        // What was in its way may be gone.
        hasArrived = hasArrived && status == PathStatus::Complete;
    }
    return true;
}

void Walker::Plan(int worker) {
    needsWay = false;
    plannedGoal = goal.point;
    MeshPoint end = goal;
    std::vector<std::uint32_t> polygons;
    status = mesh->FindWay(place, end, polygons, worker);
    way->reset(place.polygon, &place.point.x);
    if (status != PathStatus::None)
        way->setCorridor(&end.point.x, polygons.data(), static_cast<int>(polygons.size()));
}

void Walker::Aim(float seconds, bool straightens, int worker) {
    desiredVelocity = {};
    if (!Refresh(worker) || !goal)
        return;
    if (needsWay)
        Plan(worker);
    if (status == PathStatus::None)
        return;

    Vector3 corners[CornersAhead];
    unsigned char flags[CornersAhead];
    dtPolyRef polygons[CornersAhead];
    const int count =
        way->findCorners(&corners[0].x, flags, polygons, CornersAhead, &mesh->Query(worker), &everywhere);
    float remaining = 0;
    for (int i = 0; i < count; ++i)
        remaining += Distance(i == 0 ? place.point : corners[i - 1], corners[i]);
    if (count > 0 && !(flags[count - 1] & DT_STRAIGHTPATH_END))
        remaining = std::numeric_limits<float>::max();

    // Once there it stays, even if others push it a little.
    if (hasArrived && (remaining > arrivedAt + 2 * gait.radius + 0.5f || gait.stoppingDistance < arrivedFor))
        hasArrived = false;
    if (!hasArrived && remaining <= std::max(gait.stoppingDistance, Close))
        Arrive();
    if (hasArrived || gait.isStopped || count == 0)
        return;

    if (straightens)
        way->optimizePathVisibility(&corners[std::min(1, count - 1)].x, gait.radius * StraighteningRange,
                                    &mesh->Query(worker), &everywhere);
    desiredVelocity = (corners[0] - place.point).Flat().Normalized() * SpeedFor(remaining, seconds);
}

/// As fast as it can still stop from, if it is to. It comes to rest just inside its stopping distance.
float Walker::SpeedFor(float remaining, float seconds) const {
    if (!gait.brakes)
        return gait.speed;
    const float left = remaining - gait.stoppingDistance + std::min(gait.stoppingDistance, 0.05f);
    return std::min({gait.speed, std::sqrt(1.8f * gait.acceleration * left), left / seconds});
}

void Walker::Arrive() {
    hasArrived = true;
    arrivedAt = Distance(place.point, goal.point);
    arrivedFor = gait.stoppingDistance;
}

void Walker::AddWalls(dtObstacleAvoidanceQuery& query, int worker) {
    const float range = gait.radius * WallRange;
    if (dtVdist2DSqr(&place.point.x, walls->getCenter()) > dtSqr(range * 0.25f))
        walls->update(place.polygon, &place.point.x, range, &mesh->Query(worker), &everywhere);
    for (int i = 0; i < walls->getSegmentCount(); ++i) {
        const float* wall = walls->getSegment(i);
        if (dtTriArea2D(&place.point.x, wall, wall + 3) >= 0)
            query.addSegment(wall, wall + 3);
    }
}
