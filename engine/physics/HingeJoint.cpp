#include "engine/physics/HingeJoint.h"

#include <btBulletDynamicsCommon.h>

#include "engine/classes/ClassOf.h"
#include "engine/maths/Numbers.h"

void HingeJoint::Describe(ClassOf<HingeJoint>& it) {
    it.Inherits<Joint>();
    it.Field("axis", &HingeJoint::axis);
    it.Field("lowest", &HingeJoint::lowest);
    it.Field("highest", &HingeJoint::highest);
}

/// Bullet's hinges turn about z.
Quaternion HingeJoint::Axes() const {
    return Quaternion::FromTo(Vector3::Forward, axis);
}

std::unique_ptr<btTypedConstraint> HingeJoint::Make(btRigidBody& own, const btTransform& ownFrame,
                                                    btRigidBody& far, const btTransform& farFrame) const {
    // This order, and the reference on the far side, make angles count as turns of the own body.
    auto hinge = std::make_unique<btHingeConstraint>(far, own, farFrame, ownFrame, true);
    if (lowest < highest)
        hinge->setLimit(lowest * ToRadians, highest * ToRadians);
    return hinge;
}
