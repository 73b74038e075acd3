#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class SoundSource;
class ZelvorCharacter;

/// Where players fight each other: lets a hit on another player or a bot be seen and heard, and loudest by
/// the one who has landed it.
class PlayerDamageEffects : public Component {
public:
    static void Describe(ClassOf<PlayerDamageEffects>& it);

    Ref<ZelvorCharacter> thisCharacter;
    /// A template; may be none.
    Ref<SceneObject> hitEffect;
    Ref<SoundSource> bulletAudioSource, hurtAudioSource;
    std::vector<Sound> bulletClips, hurtClips;
    float bulletAudioProbability = 0.8f, hurtAudioProbability = 0.5f;

private:
    void OnFirstFrame() override;

    void OnDamageReceived();
    void ShowHitEffect() const;
    void PlayHurtEffect();
};
