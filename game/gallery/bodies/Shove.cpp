/*
 * Gives all bodies at and below the object the same velocity, turned from its space into the
 * world's.
 */
#include "game/gallery/bodies/Shove.h"

#include "engine/physics/RigidBody.h"

void Shove::Describe(ClassOf<Shove>& it) {
    it.Method("Throw", &Shove::Throw);
    it.Field("velocity", &Shove::velocity);
}

void Shove::Throw() {
    for (const Ref<RigidBody>& body : object.GetAllBelow<RigidBody>()) {
        // Comes first, so that the velocity goes to a body that physics moves.
        body->SetKinematic(false);
        body->SetVelocity(transform.DirectionToWorld(velocity));
    }
}
