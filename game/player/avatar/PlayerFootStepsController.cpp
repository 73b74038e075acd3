/*
 * Plays a random footstep when the direction a clip reports agrees with the way the animator's
 * "SpeedX" and "SpeedY" point.
 */
#include "game/player/avatar/PlayerFootStepsController.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/utilities/Dice.h"

void PlayerFootStepsController::Describe(ClassOf<PlayerFootStepsController>& it) {
    it.Field("footStepAudioSource", &PlayerFootStepsController::footStepAudioSource);
    it.Field("FootStepSounds", &PlayerFootStepsController::FootStepSounds);
    it.Field("thisAnimator", &PlayerFootStepsController::thisAnimator);
    it.Method("WalkFootstepSound", &PlayerFootStepsController::WalkFootstepSound);
}

void PlayerFootStepsController::WalkFootstepSound(int direction) {
    const float x = std::get<float>(thisAnimator->Get("SpeedX")),
                y = std::get<float>(thisAnimator->Get("SpeedY"));
    // The larger part decides: 1 to the right and 2 ahead is forward. At rest or on an exact
    // diagonal it is 0, which matches no clip.
    const int going = y > std::abs(x)    ? 1
                      : x > std::abs(y)  ? 2
                      : -y > std::abs(x) ? 3
                      : -x > std::abs(y) ? 4
                                         : 0;
    // A direction below 1 counts as forward.
    if (going == std::max(direction, 1) && !FootStepSounds.empty())
        footStepAudioSource->PlayOnce(dice->Pick(FootStepSounds));
}
