#pragma once

#include "engine/physics/Joint.h"

/// Lets a body turn about one axis only, as a door does.
class HingeJoint : public Joint {
public:
    static void Describe(ClassOf<HingeJoint>& it);

    /// In the object's own space.
    Vector3 axis = Vector3::Up;
    /// How far it turns, in degrees from where it was when the joint took hold; without limits when both are
    /// equal.
    float lowest = 0;
    float highest = 0;

private:
    Quaternion Axes() const override;
    std::unique_ptr<btTypedConstraint> Make(btRigidBody& own, const btTransform& ownFrame, btRigidBody& far,
                                            const btTransform& farFrame) const override;
};
