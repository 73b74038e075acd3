#include "game/player/calibration/PlayerAutoCalibrate.h"

#include "game/editor/WorldEditor.h"
#include "game/player/ZelvorPlayerController.h"

void PlayerAutoCalibrate::Describe(ClassOf<PlayerAutoCalibrate>& it) {
    it.Field("startCheckTime", &PlayerAutoCalibrate::startCheckTime);
    it.Field("counterLimit", &PlayerAutoCalibrate::counterLimit);
}

void PlayerAutoCalibrate::OnFirstFrame() {
    Delay(startCheckTime, &PlayerAutoCalibrate::Check);
    if (!WorldEditor::instance)
        Repeat(counterLimit, counterLimit, &PlayerAutoCalibrate::Check);
}

void PlayerAutoCalibrate::Check() {
    constexpr float LowestEyes = 1.45f, HighestEyes = 1.7f, Rounding = 0.001f;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!IsOn() || rig.isJumping || rig.climbingEnabled || rig.isOnVehicle)
        return;
    const float eyes = rig.centerEyeAnchor->transform.Position().y - rig.transform.Position().y;
    if (eyes < LowestEyes - Rounding || eyes > HighestEyes + Rounding)
        rig.CalibrateAvatar();
}
