/*
 * Leads one agent over a `WalkMesh` along a Detour corridor. `SetGoal` mostly just notes that a
 * way is needed; the search happens later in `FindWay`, or at once when `Status` is asked. `Aim`
 * then turns the next corners into a desired velocity, `MoveTo` takes over where the agent really
 * went, and `Improve` shortens the way as it goes. Most calls begin with `Refresh`, which notices
 * a new version of the mesh and repairs place, goal and way before polygon numbers are used.
 */
#include "engine/paths/Walker.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourLocalBoundary.h>
#include <recastnavigation/DetourObstacleAvoidance.h>
#include <recastnavigation/DetourPathCorridor.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>

namespace {

/// A goal counts as reached from this far.
constexpr float Close = 0.02f;
/// Coming nearer by less is none.
constexpr float SmallestGain = 0.05f;
/// A whole new way is dear: it is tried in only some of the improvements.
constexpr int PlanningTurns = 8;
/// The bends of its way that a walker looks ahead for.
constexpr int CornersAhead = 4;
/// In radii.
constexpr float WallRange = 6, StraighteningRange = 30;

}  // namespace

Walker::Walker() : way(std::make_unique<dtPathCorridor>()), walls(std::make_unique<dtLocalBoundary>()) {
    // One more than the longest way, because the corridor demands that a way be shorter than its
    // room.
    way->init(WalkMesh::LongestWay + 1);
}

Walker::~Walker() = default;

void Walker::Place(const WalkMesh& on, const MeshPoint& point) {
    // Has to be asked before mesh and version are overwritten. On another mesh or version the
    // goal's polygon would mean nothing.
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

void Walker::MoveTo(Vector3 point) {
    if (!Refresh())
        return;
    way->movePosition(&point.x, &mesh->Query(), &WalkMesh::everywhere);
    // Read back from the corridor, which slides along the mesh and may stop at its edge short of
    // the point.
    place = {way->getFirstPoly(), {way->getPos()[0], way->getPos()[1], way->getPos()[2]}};
    // Otherwise the library would keep the whole way back.
    if (!goal)
        way->reset(place.polygon, &place.point.x);
}

bool Walker::SetGoal(Vector3 point) {
    if (!Refresh())
        return false;
    // Some ask for the same in every frame.
    if (goal && point == wanted)
        return true;
    const MeshPoint found = mesh->Nearest(point, WalkMesh::Reach);
    if (!found)
        return false;
    wanted = point;
    goal = found;
    hasArrived = false;
    secondsWithoutGain = 0;
    // Who follows another one needn't look for a whole new way at each of its steps.
    const bool isSmallStep = Distance(found.point, plannedGoal) < Distance(found.point, place.point) * 0.1f;
    if (status == PathStatus::Complete && !needsWay && isSmallStep &&
        way->moveTargetPosition(&found.point.x, &mesh->Query(), &WalkMesh::everywhere) &&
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

// Does an outstanding search at once with the query of worker 0, so it mustn't run beside another
// user of that query.
PathStatus Walker::Status() {
    if (!Refresh())
        return PathStatus::None;
    if (needsWay)
        FindWay(0);
    return status;
}

std::vector<Vector3> Walker::Corners() {
    if (Status() == PathStatus::None)
        return {};
    const float* end = way->getTarget();
    return mesh->Straighten(place.point, {end[0], end[1], end[2]},
                            {way->getPath(), static_cast<std::size_t>(way->getPathCount())});
}

float Walker::RemainingDistance() {
    const float length = Path{Status(), Corners()}.Length();
    return length <= Close ? 0 : length;
}

// Returns whether the walker stands on a mesh. If its ground is gone it is put on the nearest one
// within reach, and without any it leaves the mesh.
bool Walker::Refresh() {
    if (!mesh || version == mesh->Version())
        return mesh;
    version = mesh->Version();
    // The walls were gathered from the old tiles.
    walls->reset();
    const bool isStanding = mesh->IsValid(place.polygon);
    if (isStanding && (!goal || IsWayWhole())) {
        // The way still holds, but new ground may have opened a shorter one, which `Improve` looks
        // for now and then.
        mayBeLonger = true;
        return true;
    }
    if (!isStanding)
        place = mesh->Nearest(place.point, WalkMesh::Reach);
    if (!place) {
        Leave();
        return false;
    }
    way->reset(place.polygon, &place.point.x);
    if (goal) {
        goal = mesh->Nearest(wanted, WalkMesh::Reach);
        needsWay = true;
        // What was in its way may be gone.
        hasArrived = hasArrived && status == PathStatus::Complete;
    }
    return true;
}

bool Walker::NeedsWay() {
    return Refresh() && needsWay;
}

// A partial way never counts as whole, so it is searched anew after each change, when the goal may
// have come within reach.
bool Walker::IsWayWhole() const {
    const std::span polygons(way->getPath(), static_cast<std::size_t>(way->getPathCount()));
    return status == PathStatus::Complete && !needsWay && mesh->IsValid(goal.polygon) &&
           std::ranges::all_of(polygons, [this](dtPolyRef polygon) { return mesh->IsValid(polygon); });
}

void Walker::FindWay(int worker) {
    needsWay = mayBeLonger = false;
    plannedGoal = goal.point;
    // A copy, because the mesh moves the end when the goal can't be reached, while `goal` keeps
    // what was asked for.
    MeshPoint end = goal;
    std::vector<std::uint32_t> polygons;
    status = mesh->FindWay(place, end, polygons, worker);
    way->reset(place.polygon, &place.point.x);
    if (status != PathStatus::None)
        way->setCorridor(&end.point.x, polygons.data(), static_cast<int>(polygons.size()));
}

void Walker::Aim(float seconds) {
    if (NeedsWay())
        return;
    // Not reached while a way is awaited, so until then the walker keeps its last desired
    // velocity.
    desiredVelocity = {};
    if (!goal || status == PathStatus::None)
        return;

    Vector3 corners[CornersAhead];
    unsigned char flags[CornersAhead];
    dtPolyRef polygons[CornersAhead];
    const int count =
        way->findCorners(&corners[0].x, flags, polygons, CornersAhead, &mesh->Query(), &WalkMesh::everywhere);
    // If the last corner found isn't the end, the way goes on beyond it and its length is unknown;
    // it then counts as endless.
    const bool isFar = count > 0 && !(flags[count - 1] & DT_STRAIGHTPATH_END);
    remaining = isFar ? std::numeric_limits<float>::max() : 0;
    for (int i = 0; i < count && !isFar; ++i)
        remaining += Distance(i == 0 ? place.point : corners[i - 1], corners[i]);

    // Compared with the least so far, not with the last frame, so slow progress adds up: from 10
    // to 9.97 is no gain, but 9.94 is one. A value of 0 marks a new goal.
    const bool gains = isFar || secondsWithoutGain == 0 || remaining < leastRemaining - SmallestGain;
    secondsWithoutGain = gains ? seconds : secondsWithoutGain + seconds;
    if (gains)
        leastRemaining = remaining;

    // Once there it stays, even if others push it a little.
    if (hasArrived && (remaining > arrivedAt + 2 * gait.radius + 0.5f || gait.stoppingDistance < arrivedFor))
        hasArrived = false;
    if (!hasArrived && remaining <= std::max(gait.stoppingDistance, Close))
        Arrive();
    if (hasArrived || gait.isStopped || count == 0)
        return;
    desiredVelocity = (corners[0] - place.point).Flat().Normalized() * SpeedFor(seconds);
}

void Walker::Improve() {
    if (!Refresh() || !goal || needsWay || hasArrived || status == PathStatus::None)
        return;
    // Every eighth improvement after the mesh has changed plans anew; `FindWay` clears the mark.
    if (mayBeLonger && ++improvements % PlanningTurns == 0)
        FindWay(0);
    Vector3 corners[2];
    unsigned char flags[2];
    dtPolyRef polygons[2];
    // Tries to cut straight to the farther of the next two corners, within 30 radii: 15 for a
    // radius of 0.5.
    if (const int count =
            way->findCorners(&corners[0].x, flags, polygons, 2, &mesh->Query(), &WalkMesh::everywhere))
        way->optimizePathVisibility(&corners[count - 1].x, gait.radius * StraighteningRange, &mesh->Query(),
                                    &WalkMesh::everywhere);
}

/// As fast as it can still stop from, if it is to. It comes to rest just inside its stopping distance.
float Walker::SpeedFor(float seconds) const {
    if (!gait.brakes)
        return gait.speed;
    // Positive here, as `Aim` has already let those arrive that are within the stopping distance.
    // With 4 remaining, a stopping distance of 2 and an acceleration of 10, 2.05 is left and the
    // root gives about 6.1. The factor 1.8 instead of 2 brakes a little early, and `left /
    // seconds` keeps one step from overshooting.
    const float left = remaining - gait.stoppingDistance + std::min(gait.stoppingDistance, 0.05f);
    return std::min({gait.speed, std::sqrt(1.8f * gait.acceleration * left), left / seconds});
}

// `Aim` compares with both values later: having arrived at 0 with a radius of 0.5, it sets off
// again beyond 1.5, or when the stopping distance becomes smaller.
void Walker::Arrive() {
    hasArrived = true;
    arrivedAt = remaining;
    arrivedFor = gait.stoppingDistance;
}

void Walker::AddWalls(dtObstacleAvoidanceQuery& query, int worker) {
    const float range = gait.radius * WallRange;
    // For a radius of 0.5 the range is 3, and walls are gathered anew after moving 0.75. A reset
    // puts the centre far away, which forces it too.
    if (dtVdist2DSqr(&place.point.x, walls->getCenter()) > dtSqr(range * 0.25f))
        walls->update(place.polygon, &place.point.x, range, &mesh->Query(worker), &WalkMesh::everywhere);
    for (int i = 0; i < walls->getSegmentCount(); ++i) {
        const float* wall = walls->getSegment(i);
        // Leaves out walls that the walker is behind, as they would hold it back from the wrong
        // side.
        if (dtTriArea2D(&place.point.x, wall, wall + 3) >= 0)
            query.addSegment(wall, wall + 3);
    }
}
