/*
 * Gives Joint a Bullet constraint that leaves the two frames no freedom to move or turn against
 * each other.
 */
#include "engine/physics/FixedJoint.h"

#include <btBulletDynamicsCommon.h>

#include "engine/classes/ClassOf.h"

void FixedJoint::Describe(ClassOf<FixedJoint>& it) {
    it.Inherits<Joint>();
}

std::unique_ptr<btTypedConstraint> FixedJoint::Make(btRigidBody& own, const btTransform& ownFrame,
                                                    btRigidBody& far, const btTransform& farFrame) const {
    // Bullet takes both bodies first and then their frames in the same order.
    return std::make_unique<btFixedConstraint>(own, far, ownFrame, farFrame);
}
