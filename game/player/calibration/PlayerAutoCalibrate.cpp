/*
 * Has the rig calibrate again when the eyes stay outside the range of people who stand. NoteHeight
 * counts each second how long the head has kept its real height, and the regular Check acts only
 * on a settled one. FollowSeated goes by two low looks instead, for those who have just chosen to
 * sit.
 */
#include "game/player/calibration/PlayerAutoCalibrate.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/foundation/PlaceRules.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// Above the real floor.
float HeadHeight() {
    return ZelvorPlayerController::instance->centerEyeAnchor->Parent()->transform.LocalPosition().y;
}

}  // namespace

void PlayerAutoCalibrate::Describe(ClassOf<PlayerAutoCalibrate>& it) {
    it.Field("startCheckTime", &PlayerAutoCalibrate::startCheckTime);
    it.Field("counterLimit", &PlayerAutoCalibrate::counterLimit);
}

void PlayerAutoCalibrate::OnFirstFrame() {
    constexpr float SecondsToSitDown = 1;
    // Noted at the start, so that a player who comes in seated doesn't count as having just chosen
    // it.
    wasSeated = playerGear->Uses(&AppSettings::SeatedMode);
    Delay(startCheckTime, &PlayerAutoCalibrate::Check);
    if (PlaceRules::Here().isOnTable)
        return;
    Repeat(counterLimit, counterLimit, &PlayerAutoCalibrate::Check);
    Repeat(SecondsToSitDown, SecondsToSitDown, &PlayerAutoCalibrate::FollowSeated);
    Repeat(1, 1, &PlayerAutoCalibrate::NoteHeight);
}

float PlayerAutoCalibrate::OddHeight() const {
    // A calibrated view may lie right at 1.7, and without Rounding a tiny error would make it odd
    // again.
    constexpr float LowestEyes = 1.45f, HighestEyes = 1.7f, Rounding = 0.001f;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!IsOn() || rig.isJumping || rig.climbingEnabled || rig.isOnVehicle || rig.IsOnStep())
        return 0;
    const float eyes = rig.centerEyeAnchor->transform.Position().y - rig.transform.Position().y;
    return eyes - std::clamp(eyes, LowestEyes - Rounding, HighestEyes + Rounding);
}

void PlayerAutoCalibrate::Check() {
    if (OddHeight() != 0 && secondsKept >= Settled && KeepsHeight())
        ZelvorPlayerController::instance->CalibrateAvatar();
}

bool PlayerAutoCalibrate::KeepsHeight() const {
    constexpr float Swaying = 0.1f;
    // A heightKept of 0 means that none has been noted yet.
    return heightKept == 0 || std::abs(HeadHeight() - heightKept) < Swaying;
}

void PlayerAutoCalibrate::NoteHeight() {
    // Compared with the height first noted, not with the last second's, so slow sinking counts as
    // well: from 1.50 by way of 1.44 to 1.38 starts the count again.
    secondsKept = KeepsHeight() ? secondsKept + 1 : 0;
    if (secondsKept == 0 || heightKept == 0)
        heightKept = HeadHeight();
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
