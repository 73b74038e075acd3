/*
 * Switches its objects on the first frame if the current store in the settings is the one named in
 * ifStore.
 */
#include "game/spares/devices/EnableByStore.h"

#include "game/foundation/settings/AppSettings.h"

void EnableByStore::Describe(ClassOf<EnableByStore>& it) {
    it.Inherits<ObjectSwitch>();
    it.Field("ifStore", &EnableByStore::ifStore);
}

void EnableByStore::OnFirstFrame() {
    SwitchIf(AppSettings::instance->currentStore == ifStore);
}
