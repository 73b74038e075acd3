#pragma once

#include "engine/objects/Component.h"

class Collider;
class btCapsuleShape;
struct Bounds;

/// Walks its object through the world as an upright capsule: along walls, up steps and gentle slopes. It
/// moves only when told to, and passes through the colliders of its own object and below. Whatever comes down
/// on it drives it to a side, never into the ground. Down what is too steep it slides, until something holds
/// it.
class CapsuleMover : public Component {
public:
    static void Describe(ClassOf<CapsuleMover>& it);

    float radius = 0.3f;
    float height = 1.8f;
    /// The middle of the capsule, in the object's own space.
    Vector3 centre{0, 0.9f, 0};
    float stepHeight = 0.3f;
    /// The steepest ground to stand on, in degrees.
    float steepest = 45;
    /// Off, it goes through everything.
    bool collides = true;

    void Move(Vector3 way);
    /// Whether it stood on something at the end of the last move.
    bool IsGrounded() const { return isGrounded; }

private:
    struct Stop {
        float share = 1;
        Vector3 point, normal;
    };
    void Step(Vector3 way);
    bool Meets(const Collider& other) const;
    /// Out of what it stands in or touches.
    Vector3 Free(btCapsuleShape& shape, Vector3 at);
    /// To the nearest free side of what lies on it. Without one it stays, and passes through that until the
    /// end of this move.
    Vector3 GiveWay(const btCapsuleShape& shape, Vector3 at, const Collider& load);
    bool HasGroundBelow(const btCapsuleShape& shape, Vector3 at, float depth) const;
    /// How far a straight way is free.
    Stop Find(const btCapsuleShape& shape, Vector3 from, Vector3 way) const;
    /// The same for its axis alone, which gets through nothing: the whole shape doesn't see what it starts
    /// in.
    Stop FindCore(const btCapsuleShape& shape, Vector3 from, Vector3 way) const;
    /// Goes as far as it can, along what is in the way.
    Vector3 Slide(const btCapsuleShape& shape, Vector3 from, Vector3 way) const;
    /// Down to the ground, at most so far; false when there is none to stand on.
    bool Land(const btCapsuleShape& shape, Vector3& at, float depth) const;
    bool CanStandOn(Vector3 normal) const;
    /// Also on the rim of a step, which the round end of the capsule meets at a slant.
    bool CanStandAt(const Stop& stop) const;

    bool isGrounded = false;
    /// What it passes through at the moment.
    const SceneObject* ignored = nullptr;
};
