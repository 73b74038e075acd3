#pragma once

#include <limits>
#include <memory>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Transform.h"

class Collider;
class btRigidBody;

/// How a push is measured: over the coming physics step or at once, and whether heavy things resist it.
enum class Push { Force, Acceleration, Impulse, VelocityChange };

/// Makes a thing move as one, with all colliders on its object and below that have no nearer body. Physics
/// moves its transform; when something else does, be it only a parent, the body goes along and keeps its
/// speed.
class RigidBody : public Component {
public:
    RigidBody();
    ~RigidBody() override;
    static void Describe(ClassOf<RigidBody>& it);

    /// Share of its speed that it loses in a second.
    float drag = 0;
    float turnDrag = 0.05f;
    bool useGravity = true;
    float maxSpeed = std::numeric_limits<float>::max();
    /// In radians a second.
    float maxTurnSpeed = std::numeric_limits<float>::max();
    /// How freely it moves along the axes of the world, and turns about them: 1, or 0 to hold it.
    Vector3 moves = Vector3::One;
    Vector3 turns = Vector3::One;

    float Mass() const { return mass; }
    void SetMass(float kilograms);
    /// A kinematic body goes only where its transform is put, and pushes what is in its way.
    bool IsKinematic() const { return isKinematic; }
    void SetKinematic(bool on);

    /// In metres a second. Nothing happens to a kinematic body when it is set.
    Vector3 Velocity() const;
    void SetVelocity(Vector3 velocity);
    /// The axis of its turn, as long as the speed in radians a second.
    Vector3 TurnVelocity() const;
    void SetTurnVelocity(Vector3 velocity);
    Vector3 CentreOfMass() const;

    void AddForce(Vector3 force, Push as = Push::Force);
    void AddForceAt(Vector3 point, Vector3 force, Push as = Push::Force);
    void AddTorque(Vector3 torque, Push as = Push::Force);
    /// Away from the centre, weaker toward the radius; 0 is no limit. With some lift it comes from that much
    /// further below.
    void AddExplosion(float force, Vector3 centre, float radius, float lift = 0, Push as = Push::Force);

    /// Bodies that have come to rest sleep until something moves them; their velocity is exactly zero.
    bool IsAsleep() const;
    void Wake();

private:
    friend class Collider;
    friend class Joint;
    friend class Physics;
    friend class Simulation;
    friend class SpringJoint;

    void OnEnabled() override;
    void OnDisabled() override;

    /// Whether pushes reach it, which wakes it.
    bool TakesPush();
    void Reweigh();
    /// Finds mass, balance and thickness from its colliders.
    void Weigh();
    /// Goes to where the transform is.
    void Place();
    void Follow();
    /// Moves the transform to where the body is.
    void MoveTransform();
    /// Wakes it when the game has changed what may move it.
    void NoticeFreedom();
    /// Slows it down and keeps it within its limits, after all forces of a step.
    void Restrain(float step);
    int Depth() const;

    float mass = 1;
    bool isKinematic = false;

    std::unique_ptr<btRigidBody> solid;
    std::unique_ptr<TransformWatch> watch;
    std::vector<Collider*> colliders;
    /// Where its mass lies, and how its axes of balance are turned, seen from the object.
    Vector3 centre;
    Quaternion axes;
    /// Half of its smallest extent: what moves further than this in one step could jump through a wall.
    float thickness = 0;
    std::uint32_t knownVersion = 0;
    bool isWeighed = true;

    struct Freedom {
        bool useGravity = true;
        Vector3 moves, turns;
        bool operator==(const Freedom&) const = default;
    };
    Freedom knownFreedom;
};
