#pragma once

#include "engine/objects/SceneObject.h"

class CalibrationWindow;

/// Opens the window once in a run, as soon as the player's head is tracked and the questions of a first start
/// are answered.
class AvatarAutoCalibrator : public Component {
public:
    static void Describe(ClassOf<AvatarAutoCalibrator>& it);

    Ref<CalibrationWindow> calibrationPanel;

private:
    void OnFrame() override;
};
