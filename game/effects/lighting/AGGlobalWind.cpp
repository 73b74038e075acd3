/*
 * Writes the wind's direction and the sway of trees and grass into the shared climate in every
 * frame. Turning the object or changing a field therefore takes effect while it runs.
 */
#include "game/effects/lighting/AGGlobalWind.h"

#include "engine/scenery/Climate.h"

void AGGlobalWind::Describe(ClassOf<AGGlobalWind>& it) {
    it.Field("EnableGlobalWind", &AGGlobalWind::EnableGlobalWind);
    it.Field("WindTreeAmplitude", &AGGlobalWind::WindTreeAmplitude);
    it.Field("WindTreeSpeed", &AGGlobalWind::WindTreeSpeed);
    it.Field("WindTreeScale", &AGGlobalWind::WindTreeScale);
    it.Field("WindTreeStiffness", &AGGlobalWind::WindTreeStiffness);
    it.Field("WindGrassAmplitude", &AGGlobalWind::WindGrassAmplitude);
    it.Field("WindGrassSpeed", &AGGlobalWind::WindGrassSpeed);
    it.Field("WindGrassScale", &AGGlobalWind::WindGrassScale);
    it.Field("WindGrassStiffness", &AGGlobalWind::WindGrassStiffness);
}

void AGGlobalWind::OnFrame() {
    const float toggle = EnableGlobalWind ? 1 : 0;
    climate->wind = transform.Forward();
    // The toggle stills the plants through the amplitude alone; speed, scale and stiffness are
    // passed on unchanged.
    climate->treeSway = {WindTreeAmplitude * toggle, WindTreeSpeed, WindTreeScale, WindTreeStiffness};
    climate->grassSway = {WindGrassAmplitude * toggle, WindGrassSpeed, WindGrassScale, WindGrassStiffness};
}

void AGGlobalWind::OnDisabled() {
    // Only the sway goes back to its default; the direction stays as last written.
    climate->treeSway = climate->grassSway = {};
}
