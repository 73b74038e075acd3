#pragma once

#include "engine/objects/SceneObject.h"

/// Says how the plants of a level take the light, for as long as it is on.
class AGGlobalSettings : public Component {
public:
    static void Describe(ClassOf<AGGlobalSettings>& it);

    // As in `Climate::Foliage`.
    float AOIntensity = 1, TranslucencyIntensity = 1, TranslucencyDistance = 200;
    bool EnableTintColor = true;
    float TintNoiseTile = 1, TintNoiseContrast = 1;

private:
    void OnFrame() override;
    void OnDisabled() override;
};
