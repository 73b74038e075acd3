/*
 * On its first frame, has the pooling manager make the listed number of copies of each original.
 */
#include "game/interaction/pool/SceneObjectSettings.h"

#include "game/interaction/pool/PoolingManager.h"

void SceneObjectSettings::PoolObject::Describe(ClassOf<PoolObject>& it) {
    it.Field("original", &PoolObject::original);
    it.Field("prepool", &PoolObject::prepool);
    it.Field("delayDisable", &PoolObject::delayDisable);
}

void SceneObjectSettings::Describe(ClassOf<SceneObjectSettings>& it) {
    it.Field("poolObjects", &SceneObjectSettings::poolObjects);
}

void SceneObjectSettings::OnFirstFrame() {
    // Every entry needs its original, which is dereferenced unchecked. One that is listed twice is
    // filled by its first entry alone.
    for (const PoolObject& entry : poolObjects)
        PoolingManager::instance().CreatePoolObjectGroup(*entry.original, entry.prepool, entry.delayDisable);
}
