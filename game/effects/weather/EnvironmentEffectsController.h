#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class SandEffectController;

/// Every 10 to 20 seconds lets the last gust die away, and draws the next one or a calm.
class EnvironmentEffectsController : public Component {
public:
    static void Describe(ClassOf<EnvironmentEffectsController>& it);

    std::vector<Ref<SandEffectController>> sandGround;
    /// A number below this is drawn; one that has no gust is a calm.
    int maxRandom = 0;
    /// From 0 on it is always this one.
    int startWithIndex = -1;

private:
    void OnFirstFrame() override;
    void ToggleEffects();
    /// Weaker machines have none while a wave is under way.
    static bool ShouldEffectRun();

    Ref<SandEffectController> activeEffect;
};
