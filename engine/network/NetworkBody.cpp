/*
 * Adds the body's motion to the place that `NetworkTransform` sends. A state that ends without
 * velocities stands for a kinematic body. `Read` keeps the latest motion in `ofOwner`, and
 * `OnFollowingChanged` hands it to the body when following ends.
 */
#include "engine/network/NetworkBody.h"

#include "engine/physics/RigidBody.h"

void NetworkBody::Describe(ClassOf<NetworkBody>& it) {
    it.Inherits<NetworkTransform>();
}

void NetworkBody::Write(ValueList& state) {
    NetworkTransform::Write(state);
    if (const Motion motion = MotionHere(); !motion.isKinematic) {
        state.emplace_back(motion.velocity);
        state.emplace_back(motion.turnVelocity);
    }
}

void NetworkBody::Read(StateReader& state, double now) {
    NetworkTransform::Read(state, now);
    // Braces fix the order of the two reads: velocity first, as `Write` puts it.
    ofOwner = state.IsAtEnd() ? Motion{true} : Motion{false, state.ReadPlausible(), state.ReadPlausible()};
}

void NetworkBody::OnFollowingChanged(bool isFollowing) {
    const Ref<RigidBody> body = object.Get<RigidBody>();
    if (!body)
        return;
    if (isFollowing) {
        // Must come before the body is made kinematic, or that is what would be noted. It serves
        // if following ends before any state has arrived.
        ofOwner = MotionHere();
        body->SetKinematic(true);
        return;
    }
    body->SetKinematic(ofOwner.isKinematic);
    body->SetVelocity(ofOwner.velocity);
    body->SetTurnVelocity(ofOwner.turnVelocity);
}

NetworkBody::Motion NetworkBody::MotionHere() const {
    const Ref<RigidBody> body = object.Get<RigidBody>();
    if (!body || body->IsKinematic())
        return {true};
    return {false, body->Velocity(), body->TurnVelocity()};
}
