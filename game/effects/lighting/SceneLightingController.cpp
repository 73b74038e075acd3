/*
 * Keeps three suns in step and lets one of them shine at a time. On creation the two others are
 * made like the one with shadows, and the stored mode is applied. A map's light then passes
 * through the same setters that can be called singly. Ambient light and occlusion are kept in the
 * scene's Surroundings, which may be absent.
 */
#include "game/effects/lighting/SceneLightingController.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "engine/scenery/Surroundings.h"

void SceneLightingController::Describe(ClassOf<SceneLightingController>& it) {
    it.Field("sunBaked", &SceneLightingController::sunBaked);
    it.Field("sunNoShadows", &SceneLightingController::sunNoShadows);
    it.Field("sunShadows", &SceneLightingController::sunShadows);
    it.Field("currentMode", &SceneLightingController::currentMode);
    it.Method("SetLightingMode", &SceneLightingController::SetLightingMode);
    it.Method("SetLightIntensity", &SceneLightingController::SetLightIntensity);
    it.Method("SetAmbientLightIntensity", &SceneLightingController::SetAmbientLightIntensity);
}

void SceneLightingController::OnCreated() {
    instance = *this;
    for (const Ref<Sun>& other : {sunBaked, sunNoShadows}) {
        // Copies only the SunLight part, so each sun stays its own component on its own object.
        // Shadows are switched off after the copy, which could otherwise bring them along.
        static_cast<SunLight&>(*other) = *sunShadows;
        other->shadows = false;
    }
    SetLightingMode(currentMode);
}

void SceneLightingController::SetMapLightning(const MapLight& environment) {
    using enum LightingMode;
    // If a map asks for both kinds of sun, the one with shadows wins.
    SetLightingMode(environment.sunShadows     ? DirectionalShadows
                    : environment.sunNoShadows ? Directional
                                               : NoLight);
    // Zero is a real value and puts the light out; only negative ones are passed over.
    if (environment.sunLightIntensity >= 0)
        SetLightIntensity(environment.sunLightIntensity);
    if (environment.ambientIntensity >= 0)
        SetAmbientLightIntensity(environment.ambientIntensity);
    // Raises occlusion to at least 1 and never lowers it: 0.4 becomes 1, while 1.5 stays.
    if (const Ref<Surroundings> air = FindFirst<Surroundings>(); air && environment.ambientOcclusion)
        air->occlusion = std::max(air->occlusion, 1.0f);
}

void SceneLightingController::SetLightingMode(LightingMode newMode) {
    using enum LightingMode;
    currentMode = newMode;
    // A value outside the enum is still remembered as the current mode, but the suns stay as they
    // were.
    if (newMode < NoLight || newMode > DirectionalShadows)
        return;
    sunBaked->object.SetActive(newMode == NoLight);
    sunNoShadows->object.SetActive(newMode == Directional);
    sunShadows->object.SetActive(newMode == DirectionalShadows);
}

void SceneLightingController::SetLightIntensity(float intensity) {
    // Both are set, whichever shines, so a later change of mode keeps the strength. An intensity
    // of 0.5 gives 4.
    sunNoShadows->strength = sunShadows->strength = intensity * FullSun;
}

void SceneLightingController::SetDirectionalLightColor(Colour lightColor) {
    sunNoShadows->colour = sunShadows->colour = lightColor;
}

void SceneLightingController::SetAmbientLightIntensity(float intensity) {
    if (const Ref<Surroundings> air = FindFirst<Surroundings>())
        air->ambientLight = intensity;
}

float SceneLightingController::AmbientLightIntensity() const {
    const Ref<Surroundings> air = FindFirst<Surroundings>();
    // With no Surroundings it answers 1, the full light of the sky.
    return air ? air->ambientLight : 1;
}
