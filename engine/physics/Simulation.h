#pragma once

#include <array>
#include <functional>
#include <memory>

#include "engine/maths/Vector.h"
#include "engine/physics/Layers.h"

class Collider;
class RigidBody;
class btCollisionWorld;
class btConvexShape;
class btPersistentManifold;
class btRigidBody;
class btTypedConstraint;

/// Bullet's world with a twist: each collider is in it on its own, whether still or part of a body, so that
/// layers, triggers, ignored pairs and hits are always those of a single collider. Bodies are mere masses, to
/// which the contacts of their colliders are handed while they are solved.
class Simulation {
public:
    Simulation();
    ~Simulation();

    /// For each layer those that its colliders pass through.
    std::array<LayerMask, 32> ignoredLayers{};
    Vector3 gravity{0, -9.81f, 0};

    void Add(Collider& collider);
    void Remove(Collider& collider);
    /// After its transform moved it.
    void Move(Collider& collider);
    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void Add(btTypedConstraint& joint);
    void Remove(btTypedConstraint& joint);
    /// Where joints without a second body end.
    btRigidBody& Ground();

    void Step(float seconds);
    /// Steps so far.
    unsigned StepCount() const { return stepCount; }
    /// Whether the two are there for each other at all: layers, ignored pairs, joints.
    bool MayMeet(const Collider& a, const Collider& b) const;
    /// All that touched in the last step, in an order that is the same in every run.
    void ForTouching(
        const std::function<void(Collider&, Collider&, const btPersistentManifold&)>& visit) const;

    /// For queries.
    btCollisionWorld& World() const;

    struct Swept {
        Collider* collider = nullptr;
        /// Of the way.
        float share = 1;
        Vector3 point, normal;
        int triangle = -1;
    };
    /// What a shape meets first on a straight way; without a collider when that is nothing. It doesn't see
    /// what it starts in.
    Swept Sweep(const btConvexShape& shape, Vector3 from, Vector3 to,
                const std::function<bool(const Collider&)>& sees) const;

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
    unsigned stepCount = 0;
};
