/*
 * Copies the world rotation of `referenceObject` late in each frame while `part` plays, and leaves
 * the last one when it stops. Both have to be set.
 */
#include "game/spares/players/HeadRotationFollower.h"

#include "engine/effects/Particles.h"

void HeadRotationFollower::Describe(ClassOf<HeadRotationFollower>& it) {
    it.Field("referenceObject", &HeadRotationFollower::referenceObject);
    it.Field("part", &HeadRotationFollower::part);
}

void HeadRotationFollower::OnLateFrame() {
    if (part->IsPlaying())
        transform.SetRotation(referenceObject->transform.Rotation());
}
