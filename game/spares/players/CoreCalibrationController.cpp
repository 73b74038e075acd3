/*
 * Hands the trackers to a body and has it measure the player. `Calibrate` does both and notes that
 * it was done, `CalibrateScale` only measures, and the D key only hands over the trackers.
 * `My_LateUpdate` ties the three to keys, and has to be called from outside.
 */
#include "game/spares/players/CoreCalibrationController.h"

#include "engine/animation/TrackedBody.h"
#include "engine/input/Input.h"

void CoreCalibrationController::Describe(ClassOf<CoreCalibrationController>& it) {
    it.Field("ik", &CoreCalibrationController::ik);
    it.Field("headTracker", &CoreCalibrationController::headTracker);
    it.Field("bodyTracker", &CoreCalibrationController::bodyTracker);
    it.Field("leftHandTracker", &CoreCalibrationController::leftHandTracker);
    it.Field("rightHandTracker", &CoreCalibrationController::rightHandTracker);
    it.Method("Calibrate", &CoreCalibrationController::Calibrate);
    it.Method("CalibrateScale", &CoreCalibrationController::CalibrateScale);
    it.Method("My_LateUpdate", &CoreCalibrationController::My_LateUpdate);
}

// Trackers that are none are handed on as well, and replace what the body followed before.
void CoreCalibrationController::FollowTrackers() const {
    ik->head = headTracker;
    ik->hips = bodyTracker;
    ik->leftHand = leftHandTracker;
    ik->rightHand = rightHandTracker;
}

void CoreCalibrationController::Calibrate() {
    // Comes first, so that the body has its new trackers by the time it measures.
    FollowTrackers();
    ik->Calibrate();
    isCalibrated = true;
}

void CoreCalibrationController::CalibrateScale() {
    if (!isCalibrated)
        LogError("Avatar needs to be calibrated before RecalibrateScale is called.");
    ik->Calibrate();
}

void CoreCalibrationController::My_LateUpdate() {
    // Asked before D, so that both keys in one frame find the calibration done.
    if (input->Get(Key::C).wentDown)
        Calibrate();
    if (input->Get(Key::D).wentDown) {
        if (isCalibrated)
            FollowTrackers();
        else
            LogError("No Calibration Data to calibrate to, please calibrate with settings first.");
    }
    if (input->Get(Key::S).wentDown)
        CalibrateScale();
}
