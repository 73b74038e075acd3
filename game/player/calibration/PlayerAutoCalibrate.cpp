#include "game/player/calibration/PlayerAutoCalibrate.h"

#include <utility>

#include "game/editor/WorldEditor.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/player/ZelvorPlayerController.h"

void PlayerAutoCalibrate::Describe(ClassOf<PlayerAutoCalibrate>& it) {
    it.Field("startCheckTime", &PlayerAutoCalibrate::startCheckTime);
    it.Field("counterLimit", &PlayerAutoCalibrate::counterLimit);
}

void PlayerAutoCalibrate::OnFirstFrame() {
    constexpr float SecondsToSitDown = 1;
    Delay(startCheckTime, &PlayerAutoCalibrate::Check);
    if (WorldEditor::instance)
        return;
    Repeat(counterLimit, counterLimit, &PlayerAutoCalibrate::Check);
    Repeat(SecondsToSitDown, SecondsToSitDown, &PlayerAutoCalibrate::FollowSeated);
}

bool PlayerAutoCalibrate::IsAtOddHeight() const {
    constexpr float LowestEyes = 1.45f, HighestEyes = 1.7f, Rounding = 0.001f;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!IsOn() || rig.isJumping || rig.climbingEnabled || rig.isOnVehicle)
        return false;
    const float eyes = rig.centerEyeAnchor->transform.Position().y - rig.transform.Position().y;
    return eyes < LowestEyes - Rounding || eyes > HighestEyes + Rounding;
}

void PlayerAutoCalibrate::Check() {
    if (IsAtOddHeight())
        ZelvorPlayerController::instance->CalibrateAvatar();
}

void PlayerAutoCalibrate::FollowSeated() {
    const bool isOdd = playerGear->Uses(&AppSettings::SeatedMode) && IsAtOddHeight();
    if (std::exchange(wasAtOddHeight, isOdd) && isOdd)
        ZelvorPlayerController::instance->CalibrateAvatar();
}
