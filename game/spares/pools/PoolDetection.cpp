/*
 * While the pool manager is filling, stops the sound of a newly created object and keeps it from
 * starting when enabled.
 */
#include "game/spares/pools/PoolDetection.h"

#include "game/spares/pools/PoolManager.h"

void PoolDetection::Describe(ClassOf<PoolDetection>& it) {
    it.Field("audioSource", &PoolDetection::audioSource);
}

void PoolDetection::OnCreated() {
    if (!PoolManager::instance || !PoolManager::instance->IsInstantiating())
        return;
    audioSource->playWhenEnabled = false;
    audioSource->Stop();
}
