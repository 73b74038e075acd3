/*
 * On being enabled, compares the current frame rate with a limit and activates the listed objects
 * if it is reached.
 */
#include "game/foundation/scripts/FPSComponentEnabler.h"

#include "game/foundation/settings/AppSettings.h"

void FPSComponentEnabler::Describe(ClassOf<FPSComponentEnabler>& it) {
    it.Field("toEnable", &FPSComponentEnabler::toEnable);
    it.Field("enableOverFPS", &FPSComponentEnabler::enableOverFPS);
}

void FPSComponentEnabler::OnEnabled() {
    // Equal is enough: with a limit of 60, 60 shows them and 59 doesn't.
    if (AppSettings::instance->FPSCounter() >= enableOverFPS)
        for (const Ref<SceneObject>& one : toEnable)
            one->SetActive(true);
}
