#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundSource.h"

/// The sounds of a cargo ship, which its landing calls for. They come from the `SoundSource` on its object.
/// Kept for ships that land in a film.
class CargoShpController : public Component {
public:
    static void Describe(ClassOf<CargoShpController>& it);

    Sound landingClip, startClip;
    /// Hidden until it has landed.
    Ref<SceneObject> visualStatus;

    void PlayAfterBurner() { object.Get<SoundSource>()->Play(startClip); }
    /// A second later its `Animator` rests, if it has one.
    void PlayLanding();

private:
    void OnFirstFrame() override { visualStatus->SetActive(false); }
    void DisableAnimator();
};
