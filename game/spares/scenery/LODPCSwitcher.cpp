/*
 * Sets the limits of a `Model` once, in the first frame; on other devices than a PC the model
 * keeps its own.
 */
#include "game/spares/scenery/LODPCSwitcher.h"

#include "engine/maths/Vector.h"
#include "engine/scenery/Model.h"
#include "game/foundation/settings/AppSettings.h"

void LODPCSwitcher::Describe(ClassOf<LODPCSwitcher>& it) {
    it.Field("disableLowerLODs", &LODPCSwitcher::disableLowerLODs);
}

void LODPCSwitcher::OnFirstFrame() {
    if (AppSettings::instance->deviceType != AppSettings::DeviceType::PC)
        return;
    Model& model = *object.Get<Model>();
    // Lower limits keep the finer forms for longer: the first change comes at 0.07, or only at
    // 0.01 with `disableLowerLODs`.
    model.coarserBelow = disableLowerLODs ? Vector3{0.01f, 0.005f, 0.002f} : Vector3{0.07f, 0.03f, 0.01f};
    model.hiddenBelow = 0;
}
