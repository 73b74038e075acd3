#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/paths/Walker.h"

/// Lets its object find its way over the ground that `WalkArea`s have baked, around others.
///
/// It stands on the ground from the moment both are there, also when the object is put somewhere else later.
/// While it is off the ground, or disabled, all that concerns ways does nothing.
class Agent : public Component {
public:
    static void Describe(ClassOf<Agent>& it);

    /// Of the `WalkArea`s that it walks on.
    std::string kind;
    float radius = 0.5f;
    float height = 2;
    float speed = 3.5f;
    float acceleration = 8;
    /// In degrees a second.
    float angularSpeed = 120;
    /// It has arrived when the way that remains is no longer than this.
    float stoppingDistance = 0;
    /// Slows down in time for its goal; otherwise only when it is there.
    bool brakes = true;
    bool avoidsOthers = true;
    /// How far beyond its radius it moves from its neighbours as they come to rest; less in a large crowd.
    float elbowRoom = 0;
    /// How high its object floats.
    float baseOffset = 0;
    /// Moves and turns its object. One that doesn't only says where it would go, and others don't push it.
    bool movesObject = true, turnsObject = true;

    bool IsOnGround();
    /// With the offset, as for its object.
    Vector3 Position() const;
    Vector3 Velocity() const { return walker.velocity; }
    /// Along its way, before it heeds others.
    Vector3 DesiredVelocity() const { return walker.desiredVelocity; }

    /// The way is known when this returns. False, and all stays as it was, when there is no ground near the
    /// point.
    bool SetDestination(Vector3 point);
    /// The point on the ground nearest to what was asked for; where it stands when it has no way.
    Vector3 Destination() const;
    void ResetPath();
    bool HasPath() { return Status() != PathStatus::None; }
    PathStatus Status() { return walker.Status(); }
    /// From here to the end of the way.
    std::vector<Vector3> Corners() { return walker.Corners(); }
    float RemainingDistance() { return walker.RemainingDistance(); }
    /// Stands still but keeps its way.
    void Stop() { isStopped = true; }
    void Resume() { isStopped = false; }
    bool IsStopped() const { return isStopped; }

    /// Puts it and its object there at once, without a way; false, and nothing happens, when there is no
    /// ground. Works on inactive objects too.
    bool Warp(Vector3 point);
    /// Turns its object that way at once. What speed it has any other way is lost, or it would turn back to
    /// that.
    void Face(Vector3 way);
    /// Goes by this much at once, as far as the ground lets it.
    void Move(Vector3 offset);
    /// The same toward a point; what is too far for a step is a jump.
    void SetPosition(Vector3 point);

private:
    friend class Paths;

    void OnEnabled() override;
    void OnDisabled() override;

    /// Around each frame's steering: takes over what others did to the object, and moves it.
    void Follow();
    void Lead();
    /// Stands on the ground at a point, if there is any.
    void Enter(Vector3 point);
    MeshPoint GroundAt(Vector3 point) const;
    void SetGait();
    bool Require(bool isSound, const char* what) const;

    Walker walker;
    bool isStopped = false;
    /// Where the object was when the agent last looked.
    Vector3 lastPlace;
    /// Code has placed the agent since, which counts more than where the object is.
    bool wasPlaced = false;
    /// The state of the ground on which it found no place to stand.
    unsigned missedVersion = 0;
    bool hasComplained = false;
};
