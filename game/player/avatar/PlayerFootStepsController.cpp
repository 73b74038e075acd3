#include "game/player/avatar/PlayerFootStepsController.h"

#include "engine/physics/Physics.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/Dice.h"

void PlayerFootStepsController::Describe(ClassOf<PlayerFootStepsController>& it) {
    it.Field("footStepAudioSource", &PlayerFootStepsController::footStepAudioSource);
    it.Field("FootStepSounds", &PlayerFootStepsController::FootStepSounds);
    it.Field("stride", &PlayerFootStepsController::stride);
}

void PlayerFootStepsController::OnLateFrame() {
    // In metres a second; anything faster is a teleport.
    constexpr float FastestRun = 20;
    const float way = (transform.Position() - std::exchange(lastPlace, transform.Position())).Flat().Length();
    if (way > FastestRun * FrameTime())
        return;
    covered += way;
    if (covered < stride)
        return;
    covered -= stride;
    if (!FootStepSounds.empty() && IsOnFoot())
        footStepAudioSource->PlayOnce(dice->Pick(FootStepSounds));
}

bool PlayerFootStepsController::IsOnFoot() const {
    constexpr float Ankle = 0.25f;
    // The player's own body hangs on its rig, and not on its character.
    const Ref<ZelvorCharacter> above = object.GetAbove<ZelvorCharacter>();
    const Ref<ZelvorCharacter> character = above ? above : ZelvorCharacter::Local();
    if (character && (character->IsDead || character->jumping || character->isInVehicle))
        return false;
    return physics
        ->Ray(transform.Position() + Vector3::Up * Ankle, -Vector3::Up, 2 * Ankle, LayersForRays,
              Triggers::Skip)
        .has_value();
}
