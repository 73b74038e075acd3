/*
 * Switches on one of two looks and the other off whenever its object is enabled, so a changed
 * setting shows from the next time on.
 */
#include "game/weapons/effects/LowGlowSelector.h"

#include "game/foundation/settings/AppSettings.h"

void LowGlowSelector::Describe(ClassOf<LowGlowSelector>& it) {
    it.Field("normalEffect", &LowGlowSelector::normalEffect);
    it.Field("lowGlowEffect", &LowGlowSelector::lowGlowEffect);
}

void LowGlowSelector::OnEnabled() {
    // As long as there are no settings, the normal look is shown.
    const bool isDim = AppSettings::instance && AppSettings::instance->LowGlowShots;
    if (normalEffect)
        normalEffect->SetActive(!isDim);
    if (lowGlowEffect)
        lowGlowEffect->SetActive(isDim);
}
