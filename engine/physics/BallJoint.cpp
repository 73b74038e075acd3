/*
 * Makes a joint of Bullet's cone-twist kind between two bodies, from an axis and two limits in
 * degrees.
 */
#include "engine/physics/BallJoint.h"

#include <btBulletDynamicsCommon.h>

#include "engine/classes/ClassOf.h"
#include "engine/maths/Numbers.h"

void BallJoint::Describe(ClassOf<BallJoint>& it) {
    it.Inherits<Joint>();
    it.Field("axis", &BallJoint::axis);
    it.Field("swing", &BallJoint::swing);
    it.Field("twist", &BallJoint::twist);
}

/// Bullet's cones open along x.
Quaternion BallJoint::Axes() const {
    return Quaternion::FromTo(Vector3::Right, axis);
}

std::unique_ptr<btTypedConstraint> BallJoint::Make(btRigidBody& own, const btTransform& ownFrame,
                                                   btRigidBody& far, const btTransform& farFrame) const {
    auto cone = std::make_unique<btConeTwistConstraint>(own, far, ownFrame, farFrame);
    // The same swing goes to both sideways axes, which makes the cone round; 40 degrees become
    // about 0.7 radians.
    cone->setLimit(swing * ToRadians, swing * ToRadians, twist * ToRadians);
    return cone;
}
