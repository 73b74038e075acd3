#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class Animator;
class SoundSource;

/// Lets the avatar on its object be heard at each footfall of its clips.
class PlayerFootStepsController : public Component {
public:
    static void Describe(ClassOf<PlayerFootStepsController>& it);

    Ref<SoundSource> footStepAudioSource;
    /// Any one of them is played.
    std::vector<Sound> FootStepSounds;
    Ref<Animator> thisAnimator;

    /// From 1 to 4: the clip goes forward, right, back or left. One that fades out is silent.
    void WalkFootstepSound(int direction);
};
