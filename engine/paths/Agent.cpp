/*
 * Keeps an object and its walker together: the walker holds place, goal and velocity on the
 * ground, and the object floats `baseOffset` above it. `Follow` comes before each frame's steering
 * and takes over what others did to the object; `Lead` comes after it and moves and turns the
 * object. `lastPlace` and `wasPlaced` tell the two whose change counts. A walker without a mesh is
 * off the ground.
 */
#include "engine/paths/Agent.h"

#include <algorithm>
#include <cmath>

#include "engine/log/Log.h"
#include "engine/objects/SceneObject.h"
#include "engine/paths/Paths.h"

namespace {

/// A step to a point further away than this is a jump.
constexpr float LongestStep = 2;
/// An agent stands on ground that is no further from it than this, in radii.
constexpr float StandingReach = 2;
/// Slower than this it doesn't turn, in metres a second.
constexpr float TurningSpeed = 0.1f;

}  // namespace

void Agent::Describe(ClassOf<Agent>& it) {
    it.Field("kind", &Agent::kind);
    it.Field("radius", &Agent::radius);
    it.Field("height", &Agent::height);
    it.Field("speed", &Agent::speed);
    it.Field("acceleration", &Agent::acceleration);
    it.Field("angularSpeed", &Agent::angularSpeed);
    it.Field("stoppingDistance", &Agent::stoppingDistance);
    it.Field("brakes", &Agent::brakes);
    it.Field("avoidsOthers", &Agent::avoidsOthers);
    it.Field("elbowRoom", &Agent::elbowRoom);
    it.Field("baseOffset", &Agent::baseOffset);
    it.Field("movesObject", &Agent::movesObject);
    it.Field("turnsObject", &Agent::turnsObject);
    it.Method("SetDestination", &Agent::SetDestination);
    it.Method("ResetPath", &Agent::ResetPath);
    it.Method("Stop", &Agent::Stop);
    it.Method("Resume", &Agent::Resume);
    it.Method("Warp", &Agent::Warp);
}

// More than a question: it may put the agent on the ground. After a failure it searches again only
// once the mesh has another version, so asking often stays cheap.
bool Agent::IsOnGround() {
    const WalkMesh* mesh = IsOn() ? Paths::instance->Mesh(kind) : nullptr;
    if (mesh && !walker.Mesh() && mesh->Version() != missedVersion)
        Enter(transform.Position() - Vector3::Up * baseOffset);
    return walker.Mesh();
}

Vector3 Agent::Position() const {
    return walker.Mesh() ? walker.Position() + Vector3::Up * baseOffset : transform.Position();
}

bool Agent::SetDestination(Vector3 point) {
    return Require(point.IsFinite(), "destination") && IsOnGround() && walker.SetGoal(point);
}

Vector3 Agent::Destination() const {
    return walker.HasGoal() ? walker.Goal() : Position();
}

void Agent::ResetPath() {
    walker.ClearGoal();
}

bool Agent::Warp(Vector3 point) {
    if (!Require(point.IsFinite(), "position to warp to"))
        return false;
    const WalkMesh* mesh = Paths::instance->Mesh(kind);
    const MeshPoint ground = GroundAt(point);
    if (!ground)
        return false;
    // An inactive agent has only its object moved; `OnEnabled` later enters the ground from there.
    // The mesh can't be null here, since `GroundAt` found a point on it.
    if (IsOn()) {
        walker.Place(*mesh, ground);
        walker.ClearGoal();
        wasPlaced = true;
    }
    if (movesObject)
        transform.SetPosition(ground.point + Vector3::Up * baseOffset);
    return true;
}

void Agent::Face(Vector3 way) {
    const Vector3 ahead = way.Flat().Normalized();
    if (!Require(way.IsFinite(), "way to face") || ahead == Vector3::Zero)
        return;
    transform.SetRotation(Quaternion::Look(ahead));
    // Only the speed along the new way stays: 3 to the side and 4 ahead become 4 ahead, and moving
    // backwards becomes 0.
    walker.velocity = ahead * std::max(Dot(walker.velocity, ahead), 0.0f);
}

void Agent::Move(Vector3 offset) {
    if (!IsOnGround() || !Require(offset.IsFinite(), "move"))
        return;
    walker.MoveTo(walker.Position() + offset);
    wasPlaced = true;
}

void Agent::SetPosition(Vector3 point) {
    if (!IsOn() || !Require(point.IsFinite(), "position"))
        return;
    const Vector3 ground = point - Vector3::Up * baseOffset;
    // Only the level distance counts: 1.5 away is a step that the ground may hold up, 2 or more is
    // a jump. A jump to where there is no ground takes the agent off it.
    if (IsOnGround() && (ground - walker.Position()).Flat().Length() < LongestStep)
        walker.MoveTo(ground);
    else
        Enter(ground);
    wasPlaced = true;
}

void Agent::OnEnabled() {
    Paths::instance->Add(*this);
    lastPlace = transform.Position();
    Enter(lastPlace - Vector3::Up * baseOffset);
}

void Agent::OnDisabled() {
    Paths::instance->Remove(*this);
    walker.Leave();
}

// An object that was moved while off the ground is a reason to search again, even on a mesh that
// hasn't changed. A move by others is ignored when code has placed the agent since the last frame.
void Agent::Follow() {
    SetGait();
    const Vector3 place = transform.Position();
    const Vector3 ground = place - Vector3::Up * baseOffset;
    const bool wasMoved = !IsNear(place, lastPlace);
    if (!IsOnGround()) {
        if (wasMoved)
            Enter(ground);
    } else if (wasMoved && !wasPlaced) {
        walker.MoveTo(ground);
        // It may have been put behind a wall, or on another floor.
        const Vector3 gap = ground - walker.Position();
        // The walker may have been held up on its way. With a radius of 0.5 and a height of 2,
        // ending 0.8 short of the object makes it enter the ground anew there, while 0.3 is let
        // be.
        if (gap.Flat().Length() > radius || std::abs(gap.y) > height)
            Enter(ground);
    }
    wasPlaced = false;
}

void Agent::Lead() {
    if (walker.Mesh()) {
        const Vector3 place = Position();
        if (movesObject && !IsNear(place, transform.Position()))
            transform.SetPosition(place);
        const Vector3 heading = walker.velocity.Flat();
        if (turnsObject && heading.Length() > TurningSpeed)
            transform.SetRotation(
                TurnToward(transform.Rotation(), Quaternion::Look(heading), angularSpeed * FrameTime()));
    }
    // Taken after the agent's own move, so that `Follow` sees only what others do from here on.
    lastPlace = transform.Position();
}

// A radius of 0.5 and a height of 2 give a reach of {1, 2, 1}. Without a mesh the result is an
// empty point, which counts as false.
MeshPoint Agent::GroundAt(Vector3 point) const {
    const WalkMesh* mesh = Paths::instance->Mesh(kind);
    const float around = radius * StandingReach;
    return mesh ? mesh->Nearest(point, {around, height, around}) : MeshPoint();
}

// Finding no ground also takes an agent off the ground it stood on. The version is noted so that
// `IsOnGround` can tell when another try is worthwhile.
void Agent::Enter(Vector3 point) {
    const WalkMesh* mesh = Paths::instance->Mesh(kind);
    if (const MeshPoint ground = GroundAt(point)) {
        walker.Place(*mesh, ground);
        return;
    }
    walker.Leave();
    missedVersion = mesh ? mesh->Version() : 0;
}

void Agent::SetGait() {
    // One infinite measure or one that is no number makes the whole sum so, and a single test
    // covers all eight.
    const float all =
        radius + height + speed + acceleration + angularSpeed + stoppingDistance + elbowRoom + baseOffset;
    const bool isSound = std::isfinite(all);
    if (!isSound && !hasComplained)
        Require(false, "speed or another of its measures");
    // The complaint comes once, and again only after the measures were sound in between.
    hasComplained = !isSound;
    walker.gait = {.radius = radius,
                   .height = height,
                   .speed = std::max(speed, 0.0f),
                   .acceleration = std::max(acceleration, 0.0f),
                   .stoppingDistance = std::max(stoppingDistance, 0.0f),
                   .brakes = brakes,
                   .isStopped = isStopped,
                   .avoids = avoidsOthers && movesObject,
                   .elbowRoom = elbowRoom};
    // Replaces the gait as a whole, so that no unsound measure reaches the walker; the agent
    // stands still until they are sound.
    if (!isSound)
        walker.gait = {.isStopped = true};
}

bool Agent::Require(bool isSound, const char* what) const {
    if (!isSound)
        LogError(Path() + ": the " + what + " is no number, so the agent ignores it");
    return isSound;
}
