#pragma once

#include "engine/objects/SceneObject.h"

/// Lets plants sway toward where its object faces, for as long as it is on.
class AGGlobalWind : public Component {
public:
    static void Describe(ClassOf<AGGlobalWind>& it);

    bool EnableGlobalWind = true;
    // As in `Climate::Sway`.
    float WindTreeAmplitude = 0.2f, WindTreeSpeed = 4, WindTreeScale = 0.5f, WindTreeStiffness = 0.5f;
    float WindGrassAmplitude = 0.5f, WindGrassSpeed = 4, WindGrassScale = 0.5f, WindGrassStiffness = 0.5f;

private:
    void OnFrame() override;
    void OnDisabled() override;
};
