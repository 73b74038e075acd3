/*
 * In the first frame, if `findRenderers` is set and the store is Steam, turns on both kinds of
 * shadow for each `Drawn` found below the object; those added later keep their own settings.
 */
#include "game/spares/scenery/ShadowController.h"

#include "engine/scenery/Drawn.h"
#include "game/foundation/settings/AppSettings.h"

void ShadowController::Describe(ClassOf<ShadowController>& it) {
    it.Field("findRenderers", &ShadowController::findRenderers);
}

void ShadowController::OnFirstFrame() {
    if (!findRenderers || AppSettings::instance->currentStore != AppSettings::Store::Steam)
        return;
    for (const Ref<Drawn>& drawn : object.GetAllBelow<Drawn>())
        drawn->castsShadows = drawn->receivesShadows = true;
}
