#pragma once

#include <memory>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Transform.h"
#include "engine/physics/Bounds.h"

class RigidBody;
class TriangleMesh;
class btCollisionObject;
class btCollisionShape;

/// A shape that others meet: the base of `BoxCollider` and the rest. It belongs to the nearest `RigidBody` on
/// its object or above; without one it stands still, but may be moved by its transform.
class Collider : public Component {
public:
    Collider();
    ~Collider() override;
    static void Describe(ClassOf<Collider>& it);

    /// 0 is ice. Two surfaces that touch share the root of both.
    float friction = 0.6f;
    /// How much of its speed is left after a bounce; of two surfaces the livelier one counts.
    float bounce = 0;

    /// A trigger lets everything through, and tells who is in it.
    bool IsTrigger() const { return isTrigger; }
    void SetTrigger(bool on);
    /// The middle of the shape, in the object's own space.
    Vector3 Centre() const { return centre; }
    void SetCentre(Vector3 place);
    /// Lets the two pass through each other, or meet again.
    void Ignore(Collider& other, bool ignore = true);

    /// The space it takes in the world; nothing, at its place, while it is off.
    Bounds WorldBounds() const;
    Ref<RigidBody> Body() const;
    /// What it is a part of: the body's object, or its own when there is no body.
    SceneObject& Owner() const;
    /// The triangles of which hits tell; none for most.
    virtual const TriangleMesh* Surface() const { return nullptr; }

protected:
    virtual std::unique_ptr<btCollisionShape> MakeShape(Vector3 scale) = 0;
    /// To be called after a change of what `MakeShape` reads.
    void Reshape();
    /// Whether forces move it: then it can't be hollow.
    bool IsPushed() const;

private:
    friend class Contacts;
    friend class Physics;
    friend class RigidBody;
    friend class Simulation;

    void OnEnabled() override;
    void OnDisabled() override;

    RigidBody* FindBody() const;
    /// Brings shape and body up to date.
    void Rebuild();
    /// Follows the transform.
    void Follow();
    /// Whether a component listens to its contacts in this physics step.
    bool IsHeard(unsigned step);

    bool isTrigger = false;
    Vector3 centre;
    std::vector<Ref<Collider>> ignored;

    /// Grows with every collider that is switched on.
    std::uint64_t number = 0;
    // While it is on.
    std::unique_ptr<btCollisionObject> solid;
    std::unique_ptr<btCollisionShape> shape;
    std::unique_ptr<TransformWatch> watch;
    RigidBody* body = nullptr;
    Vector3 scale;
    bool isOutdated = false;
    /// The physics step before which its transform moved it.
    unsigned movedInStep = 0;
    /// The last answer of `IsHeard`, and for which step.
    bool isHeard = false;
    unsigned askedInStep = 0;
};
