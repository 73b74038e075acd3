/*
 * Hands the outcome of its DeviceCondition to ObjectSwitch, once, on the first frame.
 */
#include "game/foundation/platform/EnableByPlatform.h"

void EnableByPlatform::Describe(ClassOf<EnableByPlatform>& it) {
    it.Inherits<ObjectSwitch>();
    it.Inherits<DeviceCondition>();
}

void EnableByPlatform::OnFirstFrame() {
    SwitchIf(Holds());
}
