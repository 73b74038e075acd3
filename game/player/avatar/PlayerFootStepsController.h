#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class SoundSource;

/// Lets the avatar on its object be heard as it walks, a step for each stride that it covers on the ground.
class PlayerFootStepsController : public Component {
public:
    static void Describe(ClassOf<PlayerFootStepsController>& it);

    Ref<SoundSource> footStepAudioSource;
    /// Any one of them is played.
    std::vector<Sound> FootStepSounds;
    /// In metres.
    float stride = 2.4f;

private:
    void OnEnabled() override { lastPlace = transform.Position(); }
    void OnLateFrame() override;

    bool IsOnFoot() const;

    Vector3 lastPlace;
    float covered = 0;
};
