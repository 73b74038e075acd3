/*
 * Passes two named calls on to the animator and the sound source, both of which must sit on the
 * same object.
 */
#include "game/spares/doors/DoorController.h"

#include "engine/animation/Animator.h"
#include "engine/sound/SoundSource.h"

void DoorController::Describe(ClassOf<DoorController>& it) {
    it.Method("OpenDoor", &DoorController::OpenDoor);
    it.Method("PlayAudio", &DoorController::PlayAudio);
}

void DoorController::OpenDoor() {
    // Nothing in this class sets "Open" back to false.
    object.Get<Animator>()->Set("Open", true);
}

void DoorController::PlayAudio() {
    object.Get<SoundSource>()->Play();
}
