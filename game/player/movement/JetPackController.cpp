/*
 * Shows and hides a jet pack's flames and drives its two sounds: Jump lights the rockets and plays
 * the sources that are set and switched on, while Land undoes this and also runs at creation.
 */
#include "game/player/movement/JetPackController.h"

#include "engine/sound/SoundSource.h"

void JetPackController::Describe(ClassOf<JetPackController>& it) {
    it.Field("rockets", &JetPackController::rockets);
    it.Field("jetJump", &JetPackController::jetJump);
    it.Field("jetSound", &JetPackController::jetSound);
    it.Method("Jump", &JetPackController::Jump);
    it.Method("Land", &JetPackController::Land);
}

void JetPackController::Jump() {
    for (const Ref<SceneObject>& rocket : rockets)
        rocket->SetActive(true);
    for (const Ref<SoundSource>& source : {jetJump, jetSound})
        if (source && source->IsOn())
            source->Play();
}

void JetPackController::Land() {
    for (const Ref<SceneObject>& rocket : rockets)
        rocket->SetActive(false);
    // The launch sound is left to ring out; the loop has to be stopped.
    if (jetSound)
        jetSound->Stop();
}
