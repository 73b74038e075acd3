#pragma once

#include "engine/physics/Joint.h"

/// Holds two bodies as they are, as if glued.
class FixedJoint : public Joint {
public:
    static void Describe(ClassOf<FixedJoint>& it);

private:
    std::unique_ptr<btTypedConstraint> Make(btRigidBody& own, const btTransform& ownFrame, btRigidBody& far,
                                            const btTransform& farFrame) const override;
};
