/*
 * Flips each target by itself, so a mixed group stays mixed.
 */
#include "game/spares/devices/EnableSwitch.h"

void EnableSwitch::Describe(ClassOf<EnableSwitch>& it) {
    it.Field("SwitchTargets", &EnableSwitch::SwitchTargets);
    it.Method("Switch", &EnableSwitch::Switch);
}

void EnableSwitch::Switch() {
    // An object's own flag decides, so a target under a hidden parent flips too.
    for (const Ref<SceneObject>& target : SwitchTargets)
        target->SetActive(!target->IsActiveSelf());
}
