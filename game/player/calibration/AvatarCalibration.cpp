#include "game/player/calibration/AvatarCalibration.h"

#include "engine/input/Input.h"
#include "engine/time/Routine.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarModel.h"

void AvatarCalibration::Describe(ClassOf<AvatarCalibration>& it) {
    it.Field("avatarOffset", &AvatarCalibration::avatarOffset);
    it.Method("Calibrate", &AvatarCalibration::Calibrate);
    it.Method("ResetCalibration", &AvatarCalibration::ResetCalibration);
}

void AvatarCalibration::OnCreated() {
    standingHeight = transform.PointToLocal(object.Get<AvatarModel>()->restingHead->transform.Position()).y;
}

void AvatarCalibration::Calibrate() {
    // This body is put away while hands do fine work in the editor.
    if (const Ref<ZelvorPlayerController> rig = object.GetAbove<ZelvorPlayerController>())
        rig->Start(CalibrateLater(*this));
}

Routine AvatarCalibration::CalibrateLater(Ref<AvatarCalibration> body) {
    co_await RealSeconds(0.1f);
    // The player may have changed it meanwhile.
    if (body)
        body->CalibrateDelay();
}

void AvatarCalibration::CalibrateDelay() {
    constexpr float EyesBelowHead = 0.1f;
    AppSettings& settings = *AppSettings::instance;
    const Ref<ZelvorPlayerController> rig = object.GetAbove<ZelvorPlayerController>();
    // What is measured at a flat screen must not take the place of what was measured in the headset.
    if (!rig || settings.FPSMode || !input->Pose(BodyPart::Head).isTracked)
        return;
    settings.playerHeadPos = rig->centerEyeAnchor->Parent()->transform.LocalPosition().y;
    settings.playerOffset = standingHeight - EyesBelowHead + avatarOffset - settings.playerHeadPos;
    Saved::Write(AppSettings::playerOffsetPrefKey, settings.playerOffset);
    rig->ActivateSeatedMode(true);
}

float AvatarCalibration::CheckHeightDifference() const {
    const float now =
        ZelvorPlayerController::instance->centerEyeAnchor->Parent()->transform.LocalPosition().y;
    const float before = std::exchange(AppSettings::instance->playerHeadPos, now);
    return before == 0 ? 0 : before - now;
}
