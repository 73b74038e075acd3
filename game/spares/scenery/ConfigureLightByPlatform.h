#pragma once

#include "engine/objects/SceneObject.h"

/// On a PC, swaps a cheap light for a dearer one. Kept for a build for weaker devices.
class ConfigureLightByPlatform : public Component {
public:
    static void Describe(ClassOf<ConfigureLightByPlatform>& it);

    Ref<SceneObject> staticSun, dynamicSun;

private:
    void OnFirstFrame() override;
};
