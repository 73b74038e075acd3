/*
 * Describes SwitchTargets under its own name, so that content can fill it.
 */
#include "game/foundation/platform/EnableSwitch.h"

void EnableSwitch::Describe(ClassOf<EnableSwitch>& it) {
    it.Field("SwitchTargets", &EnableSwitch::SwitchTargets);
}
