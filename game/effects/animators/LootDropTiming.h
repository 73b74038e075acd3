#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"

/// The course that the light and the sound of loot share: along a curve from when it is switched on, once or
/// again and again, until it is asked to fade.
class LootDropTiming : public Component {
public:
    static void Describe(ClassOf<LootDropTiming>& it);

    /// Seconds that the curve spans.
    float GraphTimeMultiplier = 1;
    bool IsLoop = false;
    float FadeOutTime = 1;

    void FadeOut() { fadingSeconds = fadingSeconds.value_or(0); }

protected:
    // How far it has come, from 0 to 1.
    virtual void Run(float share) = 0;
    virtual void Fade(float share) = 0;

private:
    void OnEnabled() override;
    void OnFrame() override;

    float seconds = 0;
    std::optional<float> fadingSeconds;
};
