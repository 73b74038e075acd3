/*
 * Copies its fields into the shared climate's foliage in every frame, so a change to a field shows
 * without further calls. Switching it off puts the default foliage back.
 */
#include "game/effects/lighting/AGGlobalSettings.h"

#include "engine/scenery/Climate.h"

void AGGlobalSettings::Describe(ClassOf<AGGlobalSettings>& it) {
    it.Field("AOIntensity", &AGGlobalSettings::AOIntensity);
    it.Field("TranslucencyIntensity", &AGGlobalSettings::TranslucencyIntensity);
    it.Field("TranslucencyDistance", &AGGlobalSettings::TranslucencyDistance);
    it.Field("EnableTintColor", &AGGlobalSettings::EnableTintColor);
    it.Field("TintNoiseTile", &AGGlobalSettings::TintNoiseTile);
    it.Field("TintNoiseContrast", &AGGlobalSettings::TintNoiseContrast);
}

void AGGlobalSettings::OnFrame() {
    // The values go by position. Without tint only the contrast becomes 0; the noise tile is
    // passed on regardless.
    climate->foliage = {AOIntensity, TranslucencyIntensity, TranslucencyDistance,
                        EnableTintColor ? TintNoiseContrast : 0, TintNoiseTile};
}

void AGGlobalSettings::OnDisabled() {
    climate->foliage = {};
}
