#include "game/player/calibration/PlayerAutoCalibrate.h"

#include <algorithm>
#include <utility>

#include "game/foundation/PlaceRules.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/player/ZelvorPlayerController.h"

void PlayerAutoCalibrate::Describe(ClassOf<PlayerAutoCalibrate>& it) {
    it.Field("startCheckTime", &PlayerAutoCalibrate::startCheckTime);
    it.Field("counterLimit", &PlayerAutoCalibrate::counterLimit);
}

void PlayerAutoCalibrate::OnFirstFrame() {
    constexpr float SecondsToSitDown = 1;
    wasSeated = playerGear->Uses(&AppSettings::SeatedMode);
    Delay(startCheckTime, &PlayerAutoCalibrate::Check);
    if (PlaceRules::Here().isOnTable)
        return;
    Repeat(counterLimit, counterLimit, &PlayerAutoCalibrate::Check);
    Repeat(SecondsToSitDown, SecondsToSitDown, &PlayerAutoCalibrate::FollowSeated);
}

float PlayerAutoCalibrate::OddHeight() const {
    constexpr float LowestEyes = 1.45f, HighestEyes = 1.7f, Rounding = 0.001f;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!IsOn() || rig.isJumping || rig.climbingEnabled || rig.isOnVehicle)
        return 0;
    const float eyes = rig.centerEyeAnchor->transform.Position().y - rig.transform.Position().y;
    return eyes - std::clamp(eyes, LowestEyes - Rounding, HighestEyes + Rounding);
}

void PlayerAutoCalibrate::Check() {
    if (OddHeight() != 0)
        ZelvorPlayerController::instance->CalibrateAvatar();
}

// Only once: whoever sits bends down and straightens up all the time.
void PlayerAutoCalibrate::FollowSeated() {
    const bool isSeated = playerGear->Uses(&AppSettings::SeatedMode);
    if (std::exchange(wasSeated, isSeated) != isSeated)
        mustFollow = isSeated;
    const bool isLow = mustFollow && OddHeight() < 0;
    if (!std::exchange(wasLow, isLow) || !isLow)
        return;
    mustFollow = false;
    ZelvorPlayerController::instance->CalibrateAvatar();
}
