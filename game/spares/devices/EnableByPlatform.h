#pragma once

#include "game/spares/devices/DeviceCondition.h"
#include "game/spares/devices/ObjectSwitch.h"

/// Switches objects on one kind of device. Kept for a build for weaker devices.
class EnableByPlatform : public ObjectSwitch, public DeviceCondition {
public:
    static void Describe(ClassOf<EnableByPlatform>& it);

private:
    void OnFirstFrame() override;
};
