#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class SoundSource;
class TalvecAISystem;

/// Starts and stops a unit's stream of fire or ice, and keeps it on the target.
class FlameThrower : public Component {
public:
    static void Describe(ClassOf<FlameThrower>& it);

    // Set by the template.
    /// Has the particles, which leave along its forward, and their `FireCollisionDetection` or
    /// `IceCollisionDetection`.
    Ref<SceneObject> flameEffect;
    std::vector<Ref<SoundSource>> audios;

    void CreateFireFlame();
    void StopFireFlame();

private:
    void OnCreated() override;
    void OnFrame() override;

    Ref<TalvecAISystem> talvecComponent;
    bool isBurning = false;
};
