/*
 * Answers a clip's call for a footstep with a random sound from the unit, or from the component's
 * own fields where no unit is set. Members of a swarm are held back by distance and by a shared
 * rhythm of their many legs.
 */
#include "game/units/FootStepSoundController.h"

#include "engine/sound/SoundSource.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/UnitMovement.h"

void FootStepSoundController::Describe(ClassOf<FootStepSoundController>& it) {
    it.Field("thisTalvec", &FootStepSoundController::thisTalvec);
    it.Field("footStepAudioSource", &FootStepSoundController::footStepAudioSource);
    it.Field("FootStepSounds", &FootStepSoundController::FootStepSounds);
    it.Field("isOfSwarm", &FootStepSoundController::isOfSwarm);
    it.Method("WalkFootstepSound", &FootStepSoundController::WalkFootstepSound);
}

void FootStepSoundController::WalkFootstepSound() {
    const std::vector<Sound>& sounds = thisTalvec ? thisTalvec->FootStepSounds : FootStepSounds;
    // A unit's first source carries its voice, much further than steps should go.
    const Ref<SoundSource> source = thisTalvec ? thisTalvec->m_SecondaryAudioSource : footStepAudioSource;
    // `MayStep` is asked last because a yes starts the next pause: a step without sound or source
    // must not use it up.
    if (sounds.empty() || !source || !MayStep())
        return;
    source->PlayOnce(dice->Pick(sounds), thisTalvec ? thisTalvec->WalkFootstepVolume : 1);
}

bool FootStepSoundController::MayStep() {
    // So many legs are one patter.
    constexpr double SecondsOfPatter = 0.3;
    const Clock& clock = Game::Current()->clock;
    if (!isOfSwarm)
        return true;
    if (!isNear || !clock.HasReached(nextPatter))
        return false;
    // After a patter at 10.0 seconds, further steps stay silent until 10.3.
    nextPatter = clock.Now() + SecondsOfPatter;
    return true;
}

bool FootStepSoundController::IsWalking() const {
    return thisTalvec && !thisTalvec->IsDead && thisTalvec->movement->IsMoving();
}
