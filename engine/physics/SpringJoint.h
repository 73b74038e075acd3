#pragma once

#include "engine/physics/Joint.h"

/// Pulls two anchors together. It stays calm however strong it is.
class SpringJoint : public Joint {
public:
    static void Describe(ClassOf<SpringJoint>& it);

    /// Newtons for each metre between the anchors.
    float spring = 100;
    /// Newtons for each metre a second at which they move apart or together.
    float damper = 10;

private:
    std::unique_ptr<btTypedConstraint> Make(btRigidBody& own, const btTransform& ownFrame, btRigidBody& far,
                                            const btTransform& farFrame) const override;
    void Pull(btRigidBody& own, const btTransform& ownFrame, btRigidBody& far, const btTransform& farFrame,
              float step) const override;
};
