/*
 * Drives the vignette that narrows the view, both from the player's settings and on request.
 * `FollowSettings` runs at the start and after each change of the gear, and writes `narrows` anew,
 * so it overrides an earlier `ActivateTunnel` or `DisableTunnel`.
 */
#include "game/player/movement/TunnelVisionController.h"

#include "engine/scenery/Vignette.h"
#include "game/foundation/platform/PlayerGear.h"

void TunnelVisionController::Describe(ClassOf<TunnelVisionController>& it) {
    it.Field("tunnel", &TunnelVisionController::tunnel);
    it.Method("ActivateTunnel", &TunnelVisionController::ActivateTunnel);
    it.Method("DisableTunnel", &TunnelVisionController::DisableTunnel);
    it.Method("SetCoverageLevel", &TunnelVisionController::SetCoverageLevel);
    it.Method("SetFeatherLevel", &TunnelVisionController::SetFeatherLevel);
}

void TunnelVisionController::OnFirstFrame() {
    tunnel->watched = object.Root();
    playerGear->Changed.Add(*this, &TunnelVisionController::FollowSettings);
    // The subscription tells of later changes only, so the present settings are applied by hand.
    FollowSettings();
}

void TunnelVisionController::FollowSettings() {
    const Ref<AppSettings> settings = AppSettings::instance;
    tunnel->narrows =
        playerGear->Uses(&AppSettings::TunnelVision) && settings->currentStore != AppSettings::Store::Pico;
    if (!settings)
        return;
    SetCoverageLevel(settings->tunnelEffectCoverage);
    SetFeatherLevel(settings->tunnelEffectFeather);
}

// Takes effect whatever the settings say, and lasts until `DisableTunnel` or the next change of
// settings.
void TunnelVisionController::ActivateTunnel() {
    tunnel->narrows = true;
}

void TunnelVisionController::DisableTunnel() {
    tunnel->narrows = false;
}

// Handed on as it is, without a check of its range.
void TunnelVisionController::SetCoverageLevel(float level) {
    tunnel->coverage = level;
}

void TunnelVisionController::SetFeatherLevel(float level) {
    tunnel->feather = level;
}
