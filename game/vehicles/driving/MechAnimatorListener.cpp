/*
 * Plays one random footstep sound through the object's `SoundSource` each time `WalkFootstepSound`
 * is called, which is registered by name; with no sounds listed it stays silent.
 */
#include "game/vehicles/driving/MechAnimatorListener.h"

#include "engine/sound/SoundSource.h"
#include "game/foundation/utilities/Dice.h"

void MechAnimatorListener::Describe(ClassOf<MechAnimatorListener>& it) {
    it.Field("FootStepSounds", &MechAnimatorListener::FootStepSounds);
    it.Method("WalkFootstepSound", &MechAnimatorListener::WalkFootstepSound);
}

void MechAnimatorListener::WalkFootstepSound() {
    if (!FootStepSounds.empty())
        object.Get<SoundSource>()->PlayOnce(dice->Pick(FootStepSounds));
}
