/*
 * Gives all listed meshes one material on the first frame, if the device and the number of players
 * fit.
 */
#include "game/spares/devices/MaterialReplacerByPlatform.h"

void MaterialReplacerByPlatform::Describe(ClassOf<MaterialReplacerByPlatform>& it) {
    it.Inherits<DeviceCondition>();
    it.Field("replaceMaterial", &MaterialReplacerByPlatform::replaceMaterial);
    it.Field("meshes", &MaterialReplacerByPlatform::meshes);
}

void MaterialReplacerByPlatform::OnFirstFrame() {
    // If the condition fails, the meshes keep the materials they have; it is not tested again
    // later.
    if (Holds())
        for (const Ref<Drawn>& mesh : meshes)
            mesh->material = replaceMaterial;
}
