#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

class SoundSource;
class TalvecAISystem;

/// Plays a step whenever a clip says that a foot is down.
class FootStepSoundController : public Component {
public:
    static void Describe(ClassOf<FootStepSoundController>& it);

    /// Its sounds, volume and sources are used; without one, those below.
    Ref<TalvecAISystem> thisTalvec;
    Ref<SoundSource> footStepAudioSource;
    std::vector<Sound> FootStepSounds;
    /// So small, and among so many, that only the nearest step aloud.
    bool isOfSwarm = false;
    /// As `SwarmSteps` has found.
    bool isNear = true;

    void WalkFootstepSound();
    bool IsWalking() const;

private:
    bool MayStep();

    /// In game time.
    double nextPatter = 0;
};
