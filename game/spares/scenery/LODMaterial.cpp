/*
 * Once, in its first frame, gives a mesh `matLod1`, provided that a `WorldBuilder` exists and the
 * place has no lessons.
 */
#include "game/spares/scenery/LODMaterial.h"

#include "game/foundation/PlaceRules.h"
#include "game/world/WorldBuilder.h"

void LODMaterial::Describe(ClassOf<LODMaterial>& it) {
    it.Field("matLod1", &LODMaterial::matLod1);
    it.Field("objRenderer", &LODMaterial::objRenderer);
}

void LODMaterial::OnFirstFrame() {
    if (WorldBuilder::instance && !PlaceRules::Here().hasLessons)
        objRenderer->material = matLod1;
}
