#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// The steps of a walker that is no unit, from the `SoundSource` beside it and its `Animator`.
class MechAnimatorListener : public Component {
public:
    static void Describe(ClassOf<MechAnimatorListener>& it);

    std::vector<Sound> FootStepSounds;

private:
    void WalkFootstepSound();
};
