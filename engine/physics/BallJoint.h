#pragma once

#include "engine/physics/Joint.h"

/// Lets a limb swing and twist as far as a shoulder or hip does.
class BallJoint : public Joint {
public:
    static void Describe(ClassOf<BallJoint>& it);

    /// Along the limb, in the object's own space.
    Vector3 axis = Vector3::Up;
    /// How far the limb may leave its direction, and turn about it, to each side and in degrees.
    float swing = 40;
    float twist = 20;

private:
    Quaternion Axes() const override;
    std::unique_ptr<btTypedConstraint> Make(btRigidBody& own, const btTransform& ownFrame, btRigidBody& far,
                                            const btTransform& farFrame) const override;
};
