/*
 * Asks the pool manager for an object at this place and rotation every `seconds`, the first after
 * one such wait.
 */
#include "game/gallery/bodies/Dispenser.h"

#include "game/spares/pools/PoolManager.h"

void Dispenser::Describe(ClassOf<Dispenser>& it) {
    it.Field("pool", &Dispenser::pool);
    it.Field("seconds", &Dispenser::seconds);
}

void Dispenser::Give() {
    PoolManager::instance->SpawnFromPool(pool, transform.Position(), transform.Rotation());
}
