#pragma once

#include <string>

#include "engine/objects/Find.h"
#include "game/spares/players/CoreCalibrationController.h"

/// On a hand: an action of it measures the player anew, in a scene with a `CoreCalibrationController`. Kept
/// for scenes that fit bodies to players.
class CoreCalibrateIK : public Component {
public:
    static void Describe(ClassOf<CoreCalibrateIK>& it) {
        it.Field("actionName", &CoreCalibrateIK::actionName);
        it.Method("InputReceived", &CoreCalibrateIK::InputReceived);
    }

    std::string actionName = "CALIBRATEIK";

    void InputReceived(const std::string& method) {
        if (const auto controller = method == actionName ? FindFirst<CoreCalibrationController>() : nullptr)
            controller->CalibrateScale();
    }
};
