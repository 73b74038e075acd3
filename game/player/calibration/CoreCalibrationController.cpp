/*
 * Gives a tracked body its head, hips and hands to follow and has it fit itself to them. Calibrate
 * comes first, as it ties the trackers to the body; CalibrateScale fits the body again and leaves
 * those ties as they are.
 */
#include "game/player/calibration/CoreCalibrationController.h"

#include "engine/animation/TrackedBody.h"

void CoreCalibrationController::Describe(ClassOf<CoreCalibrationController>& it) {
    it.Field("ik", &CoreCalibrationController::ik);
    it.Field("headTracker", &CoreCalibrationController::headTracker);
    it.Field("bodyTracker", &CoreCalibrationController::bodyTracker);
    it.Field("leftHandTracker", &CoreCalibrationController::leftHandTracker);
    it.Field("rightHandTracker", &CoreCalibrationController::rightHandTracker);
    it.Method("Calibrate", &CoreCalibrationController::Calibrate);
    it.Method("CalibrateScale", &CoreCalibrationController::CalibrateScale);
}

void CoreCalibrationController::Calibrate() {
    ik->head = headTracker;
    ik->hips = bodyTracker;
    ik->leftHand = leftHandTracker;
    ik->rightHand = rightHandTracker;
    // Takes no trackers itself, so they must be in place by now.
    ik->Calibrate();
    isCalibrated = true;
}

void CoreCalibrationController::CalibrateScale() {
    if (!isCalibrated)
        LogError("Avatar needs to be calibrated before RecalibrateScale is called.");
    ik->Calibrate();
}
