/*
 * Plays the ship's landing sound, shows visualStatus and a second later switches off the Animator.
 * Both sound methods are registered by name, so that they can be called by it, and need a
 * SoundSource on the same object.
 */
#include "game/spares/scenery/CargoShpController.h"

#include "engine/animation/Animator.h"

void CargoShpController::Describe(ClassOf<CargoShpController>& it) {
    it.Field("landingClip", &CargoShpController::landingClip);
    it.Field("startClip", &CargoShpController::startClip);
    it.Field("visualStatus", &CargoShpController::visualStatus);
    it.Method("PlayAfterBurner", &CargoShpController::PlayAfterBurner);
    it.Method("PlayLanding", &CargoShpController::PlayLanding);
}

void CargoShpController::PlayLanding() {
    object.Get<SoundSource>()->Play(landingClip);
    visualStatus->SetActive(true);
    Delay(1, &CargoShpController::DisableAnimator);
}

void CargoShpController::DisableAnimator() {
    if (const Ref<Animator> animator = object.Get<Animator>())
        animator->SetEnabled(false);
}
