#pragma once

#include "engine/objects/SceneObject.h"

class SoundSource;

/// Lets a swarm rustle instead of ticking. Of the small units only the nearest step aloud; the `SoundSource`
/// of its object stands for the steps of all others, where they are, and as loud as they are many.
class SwarmSteps : public Component {
public:
    static void Describe(ClassOf<SwarmSteps>&) {}

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void Listen();

    Ref<SoundSource> rustle;
    /// What the rustle rises or falls to.
    float wantedVolume = 0;
    Vector3 middle;
};
