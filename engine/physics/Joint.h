#pragma once

#include <memory>

#include "engine/maths/Quaternion.h"
#include "engine/objects/Component.h"

class RigidBody;
class btRigidBody;
class btTransform;
class btTypedConstraint;

/// Ties the body of its object to another one, or to the world: the base of `HingeJoint` and the rest. The
/// two pass through each other meanwhile. It takes hold in the first physics step, with what is set by then,
/// and lets go for good when the other body is destroyed.
class Joint : public Component {
public:
    Joint();
    ~Joint() override;
    static void Describe(ClassOf<Joint>& it);

    /// None ties it to the world.
    Ref<RigidBody> other;
    /// Where it holds this object, in the object's own space.
    Vector3 anchor;
    /// Where it holds the other one, in that one's space; only if set so. Otherwise it is where the anchor is
    /// when the joint takes hold.
    bool hasOtherAnchor = false;
    Vector3 otherAnchor;

protected:
    /// How the joint's own axes lie in the object's space.
    virtual Quaternion Axes() const { return Quaternion::Identity; }
    /// None for joints that only pull.
    virtual std::unique_ptr<btTypedConstraint> Make(btRigidBody& own, const btTransform& ownFrame,
                                                    btRigidBody& far, const btTransform& farFrame) const = 0;
    /// Before each physics step, with the places of both ends.
    virtual void Pull(btRigidBody&, const btTransform&, btRigidBody&, const btTransform&, float) const {}

private:
    friend class Physics;

    /// A place on an object, in its own space, or in the world.
    struct Frame {
        Vector3 position;
        Quaternion rotation;
    };
    static btTransform InBody(const Frame& frame, const RigidBody& body);
    btTransform FarFrame() const;

    void OnEnabled() override;
    void OnDisabled() override;

    void Prepare(float step);
    void TakeHold(const RigidBody& own);
    void Link(RigidBody& own);
    void Release();
    bool Ties(const RigidBody& body) const;

    bool holds = false;
    /// The other body when it took hold, and whether there was one.
    Ref<RigidBody> held;
    bool holdsBody = false;
    Frame ownFrame, farFrame;

    // While both bodies are there.
    btRigidBody* ownSolid = nullptr;
    btRigidBody* farSolid = nullptr;
    std::unique_ptr<btTypedConstraint> constraint;
};
