#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class SoundSource;
class ZelvorActor;

/// Lets hits on the actor on its object be heard: the impact, and now and then a cry. This player's own hits
/// are heard from afar.
class ActorDamageEffects : public Component {
public:
    static void Describe(ClassOf<ActorDamageEffects>& it);

    Ref<SoundSource> bulletAudioSource, hurtAudioSource;
    std::vector<Sound> bulletClips, hurtClips;
    /// For each hit.
    float bulletAudioProbability = 0.8f, hurtAudioProbability = 0.5f;
    /// A template.
    Ref<SceneObject> hitEffect;

    /// Where the last hit landed. For templates to bind to an event.
    void ShowHitEffect();

private:
    void OnCreated() override;

    void SoundHit();
    void Cry();
    void Play(Ref<SoundSource> source, const std::vector<Sound>& clips) const;

    Ref<ZelvorActor> thisActor;
};
