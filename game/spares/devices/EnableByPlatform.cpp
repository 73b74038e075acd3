/*
 * Joins the lists of ObjectSwitch to the test of DeviceCondition and applies them on the first
 * frame.
 */
#include "game/spares/devices/EnableByPlatform.h"

void EnableByPlatform::Describe(ClassOf<EnableByPlatform>& it) {
    it.Inherits<ObjectSwitch>();
    it.Inherits<DeviceCondition>();
}

void EnableByPlatform::OnFirstFrame() {
    SwitchIf(Holds());
}
