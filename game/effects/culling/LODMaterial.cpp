/*
 * Gives a renderer the material `matLod1` in its first frame, in levels with a `WorldBuilder` but
 * not in the Survival tutorial. Without a match controller the swap still happens.
 */
#include "game/effects/culling/LODMaterial.h"

#include "game/match/GameControllerBase.h"
#include "game/world/WorldBuilder.h"

void LODMaterial::Describe(ClassOf<LODMaterial>& it) {
    it.Field("matLod1", &LODMaterial::matLod1);
    it.Field("objRenderer", &LODMaterial::objRenderer);
}

void LODMaterial::OnFirstFrame() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (WorldBuilder::instance && !(hub && hub->isSurvivalTutorial))
        objRenderer->material = matLod1;
}
