#pragma once

#include "engine/PerGame.h"
#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/Sun.h"

/// Owns the sun of a level, which shines in one of three ways. A level sets up the one with shadows; the
/// other two begin as its likeness.
class SceneLightingController : public Component {
public:
    static void Describe(ClassOf<SceneLightingController>& it);
    static inline Instance<SceneLightingController> instance;

    enum class LightingMode { NoLight, Directional, DirectionalShadows };

    /// What a map says about its light. A negative intensity keeps the scene's.
    struct MapLight {
        bool sunShadows = true, sunNoShadows = false;
        float sunLightIntensity = -1, ambientIntensity = -1;
        bool ambientOcclusion = false;
    };

    /// The strength of a sun of intensity 1.
    static constexpr float FullSun = 8;

    /// The first stays as the level has it, whatever is set below.
    Ref<Sun> sunBaked, sunNoShadows, sunShadows;
    LightingMode currentMode = LightingMode::DirectionalShadows;

    void SetMapLightning(const MapLight& environment);
    void SetLightingMode(LightingMode newMode);
    void SetLightIntensity(float intensity);
    void SetDirectionalLightColor(Colour lightColor);
    /// Of the light from all sides; 1 is all that the sky gives.
    void SetAmbientLightIntensity(float intensity);
    float AmbientLightIntensity() const;

private:
    void OnCreated() override;
};
