#pragma once

#include <memory>
#include <vector>

#include "engine/paths/WalkMesh.h"

class dtLocalBoundary;
class dtObstacleAvoidanceQuery;
class dtPathCorridor;

/// How a walker moves; its agent says so anew for each frame.
struct Gait {
    float radius = 0.5f, height = 2;
    float speed = 0, acceleration = 0;
    float stoppingDistance = 0;
    bool brakes = true;
    bool isStopped = false;
    /// Steers around others and makes room for them.
    bool avoids = true;
    /// How far beyond its radius it moves from its neighbours as they come to rest; less in a large crowd.
    float elbowRoom = 0;
};

/// The part of an agent that lives on a mesh: where it stands, its way from there, and its motion.
class Walker {
public:
    Walker();
    ~Walker();

    Gait gait;
    Vector3 velocity;
    /// Along its way, before it heeds others.
    Vector3 desiredVelocity;

    /// Null when it is on none.
    const WalkMesh* Mesh() const { return mesh; }
    Vector3 Position() const { return place.point; }
    /// Stands there from now on. Its goal stays, unless it lies on another mesh.
    void Place(const WalkMesh& on, const MeshPoint& point);
    void Leave();
    /// Goes along the ground toward a point, as far as the ground lets it.
    void MoveTo(Vector3 point);

    /// False when no ground is near the point.
    bool SetGoal(Vector3 point);
    void ClearGoal();
    bool HasGoal() const { return bool(goal); }
    Vector3 Goal() const { return goal.point; }
    PathStatus Status();
    /// From here to the end of the way.
    std::vector<Vector3> Corners();
    float RemainingDistance();

    // For the crowd.

    /// Whether it waits for a way. Until it has one it walks on as before.
    bool NeedsWay();
    /// Several may do this at once, each with another worker.
    void FindWay(int worker);
    /// To be called now and again: makes its way a little straighter, or finds a better one on ground that
    /// changed.
    void Improve();
    /// Decides where to go in a frame of this length.
    void Aim(float seconds);
    /// The way that was left then; the greatest number when it was too long to be worth measuring.
    float Remaining() const { return remaining; }
    bool HasArrived() const { return hasArrived; }
    /// For how long it has come no nearer to its goal.
    float SecondsWithoutGain() const { return secondsWithoutGain; }
    /// This is near enough to its goal, for now.
    void Arrive();
    /// Several may do this at once, each with another worker.
    void AddWalls(dtObstacleAvoidanceQuery& query, int worker);

    /// How long others have kept it from getting on, and for how long it will ignore them because of that.
    float heldUp = 0, squeezes = 0;
    /// For how long it has had nowhere to go.
    float standing = 0;

private:
    /// False when it is on no mesh, or has just lost it.
    bool Refresh();
    bool IsWayWhole() const;
    float SpeedFor(float seconds) const;

    const WalkMesh* mesh = nullptr;
    unsigned version = 0;
    MeshPoint place;
    std::unique_ptr<dtPathCorridor> way;
    std::unique_ptr<dtLocalBoundary> walls;

    /// As it was asked for; the goal is the ground nearest to it.
    Vector3 wanted;
    MeshPoint goal;
    /// Where the goal was when the way was found.
    Vector3 plannedGoal;
    PathStatus status = PathStatus::None;
    bool needsWay = false;
    /// The ground has changed elsewhere since.
    bool mayBeLonger = false;
    int improvements = 0;

    float remaining = 0, leastRemaining = 0;
    float secondsWithoutGain = 0;
    bool hasArrived = false;
    float arrivedAt = 0, arrivedFor = 0;
};
