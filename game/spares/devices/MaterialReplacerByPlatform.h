#pragma once

#include <vector>

#include "engine/scenery/Drawn.h"
#include "game/spares/devices/DeviceCondition.h"

/// Gives things another material on one kind of device. Kept for a build for weaker devices.
class MaterialReplacerByPlatform : public Component, public DeviceCondition {
public:
    static void Describe(ClassOf<MaterialReplacerByPlatform>& it);

    MaterialAsset replaceMaterial;
    std::vector<Ref<Drawn>> meshes;

private:
    void OnFirstFrame() override;
};
