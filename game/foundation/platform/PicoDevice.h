#pragma once

#include "engine/objects/SceneObject.h"

/// Follows the head or a hand, and keeps the pose for others to read.
class PicoDevice : public Component {
public:
    static void Describe(ClassOf<PicoDevice>& it);

    enum class DeviceType { HMD, LeftController, RightController };
    DeviceType deviceType = DeviceType::HMD;

    Vector3 devicePos;
    Quaternion deviceRot;

private:
    void OnFrame() override;
};
