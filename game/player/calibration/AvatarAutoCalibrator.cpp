/*
 * Waits frame by frame until a headset player's height can be measured, then opens the calibration
 * window. The flag that ends the waiting is kept in the shared settings, so another copy of this
 * component won't ask again.
 */
#include "game/player/calibration/AvatarAutoCalibrator.h"

#include "engine/input/Input.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/player/calibration/CalibrationWindow.h"

void AvatarAutoCalibrator::Describe(ClassOf<AvatarAutoCalibrator>& it) {
    it.Field("calibrationPanel", &AvatarAutoCalibrator::calibrationPanel);
}

void AvatarAutoCalibrator::OnFrame() {
    AppSettings& settings = *AppSettings::instance;
    if (settings.calibratedOnce || settings.FPSMode || !input->Pose(BodyPart::Head).isTracked ||
        !Saved::Has(AppSettings::hasSelectedDefaultSettings))
        return;
    settings.calibratedOnce = true;
    calibrationPanel->WaitForWindowToOpen();
}
