/*
 * Works as an impulse of its own and not as a constraint of Bullet: Make gives none, and Pull
 * computes one impulse for a step and applies it to both bodies in opposite directions. Compliance
 * tells Pull how easily each anchor yields, so that the impulse already reckons with the speeds it
 * will cause.
 */
#include "engine/physics/SpringJoint.h"

#include <btBulletDynamicsCommon.h>

#include <algorithm>

#include "engine/classes/ClassOf.h"

namespace {

/// How the point of a body that lies so far from its middle gives way to an impulse.
btMatrix3x3 Compliance(const btRigidBody& body, const btVector3& arm) {
    // A product with cross is a cross product with arm, so the second term is the turning that an
    // impulse at the point causes. Both terms are symmetric and never push against the impulse.
    btMatrix3x3 cross;
    arm.getSkewSymmetricMatrix(&cross[0], &cross[1], &cross[2]);
    const btScalar light = body.getInvMass();
    return btMatrix3x3(light, 0, 0, 0, light, 0, 0, 0, light) -
           cross * body.getInvInertiaTensorWorld() * cross;
}

}  // namespace

void SpringJoint::Describe(ClassOf<SpringJoint>& it) {
    it.Inherits<Joint>();
    it.Field("spring", &SpringJoint::spring);
    it.Field("damper", &SpringJoint::damper);
}

std::unique_ptr<btTypedConstraint> SpringJoint::Make(btRigidBody&, const btTransform&, btRigidBody&,
                                                     const btTransform&) const {
    return nullptr;
}

void SpringJoint::Pull(btRigidBody& own, const btTransform& ownFrame, btRigidBody& far,
                       const btTransform& farFrame, float step) const {
    // Arms run from the centre of mass in world directions, as Bullet expects them for speeds and
    // impulses at a point.
    const btVector3 ownPoint = own.getWorldTransform() * ownFrame.getOrigin();
    const btVector3 farPoint = far.getWorldTransform() * farFrame.getOrigin();
    const btVector3 ownArm = ownPoint - own.getWorldTransform().getOrigin();
    const btVector3 farArm = farPoint - far.getWorldTransform().getOrigin();
    const btVector3 apart = ownPoint - farPoint;
    const btVector3 speed = own.getVelocityInLocalPoint(ownArm) - far.getVelocityInLocalPoint(farArm);
    if (own.isKinematicObject() && far.isStaticOrKinematicObject())
        return;
    if (!own.isActive() && !far.isActive())
        return;

    // The impulse that suits the places and speeds after the step, not before it: that keeps stiff springs
    // calm.
    const btScalar stiff = std::max(spring, 0.0f) * step, damping = std::max(damper, 0.0f) + stiff;
    const btMatrix3x3 give = (Compliance(own, ownArm) + Compliance(far, farArm)) * btMatrix3x3::getIdentity();
    const btScalar share = step * damping;
    // Spring and damper are cut off at zero, so share isn't negative and whole can be inverted.
    btMatrix3x3 whole =
        btMatrix3x3::getIdentity() + btMatrix3x3(share, 0, 0, 0, share, 0, 0, 0, share) * give;
    // With 1 kg on a fixed anchor, no arms, spring 100, damper 10, a step of 0.01 s and 1 m apart
    // at rest, stiff is 1, share 0.11 and whole 1.11, so the impulse is about -0.9.
    const btVector3 impulse = whole.inverse() * (apart * stiff + speed * share) * -1;
    own.applyImpulse(impulse, ownArm);
    far.applyImpulse(-impulse, farArm);
}
