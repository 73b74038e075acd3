/*
 * On a PC, switches dynamicSun on and staticSun off once, in its first frame; on other devices
 * both stay as the scene has set them.
 */
#include "game/spares/scenery/ConfigureLightByPlatform.h"

#include "game/foundation/settings/AppSettings.h"

void ConfigureLightByPlatform::Describe(ClassOf<ConfigureLightByPlatform>& it) {
    it.Field("staticSun", &ConfigureLightByPlatform::staticSun);
    it.Field("dynamicSun", &ConfigureLightByPlatform::dynamicSun);
}

void ConfigureLightByPlatform::OnFirstFrame() {
    if (AppSettings::instance->deviceType != AppSettings::DeviceType::PC)
        return;
    dynamicSun->SetActive(true);
    staticSun->SetActive(false);
}
