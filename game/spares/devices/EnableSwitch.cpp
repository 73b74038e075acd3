#include "game/spares/devices/EnableSwitch.h"

void EnableSwitch::Describe(ClassOf<EnableSwitch>& it) {
    it.Field("SwitchTargets", &EnableSwitch::SwitchTargets);
}
