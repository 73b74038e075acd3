#include "game/player/ZelvorPlayerController.h"

#include "game/foundation/settings/AppSettings.h"

void ZelvorPlayerController::Describe(ClassOf<ZelvorPlayerController>& it) {
    it.Field("trackingSpace", &ZelvorPlayerController::trackingSpace);
    it.Field("centerEyeAnchor", &ZelvorPlayerController::centerEyeAnchor);
    it.Field("leftHandAnchor", &ZelvorPlayerController::leftHandAnchor);
    it.Field("rightHandAnchor", &ZelvorPlayerController::rightHandAnchor);
    it.Field("movementEnabled", &ZelvorPlayerController::movementEnabled);
}

void ZelvorPlayerController::OnCreated() {
    instance = *this;
}

void ZelvorPlayerController::OnFirstFrame() {
    ActivateSeatedMode(false);
}

void ZelvorPlayerController::ActivateSeatedMode(bool) {
    if (AppSettings::instance)
        trackingSpace->transform.SetLocalPosition({0, AppSettings::instance->playerOffset, 0});
}
