/*
 * Turns the share that `LootDropTiming` hands over into the strength and colour of the lamp.
 */
#include "game/effects/animators/LootDrop_Light.h"

#include "engine/scenery/Lamp.h"

void LootDrop_Light::Describe(ClassOf<LootDrop_Light>& it) {
    it.Inherits<LootDropTiming>();
    it.Field("LightCurve", &LootDrop_Light::LightCurve);
    it.Field("LightCurveFadeOut", &LootDrop_Light::LightCurveFadeOut);
    it.Field("GraphIntensityMultiplier", &LootDrop_Light::GraphIntensityMultiplier);
    it.Field("LightColor", &LootDrop_Light::LightColor);
}

void LootDrop_Light::OnCreated() {
    // Kept apart because `Run` writes over the lamp's colour; tinting the current colour instead
    // would pile up from frame to frame.
    startColor = object.Get<Lamp>()->colour;
}

void LootDrop_Light::Run(float share) {
    Lamp& lamp = *object.Get<Lamp>();
    lamp.strength = LightCurve.At(share) * GraphIntensityMultiplier;
    lamp.colour = startColor * LightColor.At(share);
}

// Leaves the colour as `Run` last set it.
void LootDrop_Light::Fade(float share) {
    object.Get<Lamp>()->strength = LightCurveFadeOut.At(share) * GraphIntensityMultiplier;
}
