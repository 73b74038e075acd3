/*
 * Turns its object toward a target, at a limited speed.
 */
#include "game/gallery/Lookout.h"

void Lookout::Describe(ClassOf<Lookout>& it) {
    it.Field("target", &Lookout::target);
    it.Field("turningSpeed", &Lookout::turningSpeed);
}

void Lookout::OnFrame() {
    const Vector3 way = (target->transform.Position() - transform.Position()).Flat();
    const Quaternion wanted = Quaternion::Look(way);
    // At 60 degrees a second, a frame of 0.1 seconds turns it by 6 degrees at most.
    transform.SetRotation(TurnToward(transform.Rotation(), wanted, turningSpeed * FrameTime()));
}
