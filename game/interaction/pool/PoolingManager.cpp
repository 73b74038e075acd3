/*
 * Lends out copies of originals and takes them back, with one pool for each original and the
 * copy's own active flag as the sign that it is taken. `GetInstance` searches from the copy that
 * went out last, makes a new one if none is free, and at the limit takes back one that is still
 * out. Copies return through `Store` or through their `DestroyIn`, which also switches them off
 * under this object.
 */
#include "game/interaction/pool/PoolingManager.h"

#include <algorithm>

#include "engine/objects/Create.h"
#include "game/interaction/pool/DestroyIn.h"

namespace {

constexpr Vector3 PoolingWorldPosition{0, -5000, 0};

}  // namespace

PoolingManager& PoolingManager::instance() {
    if (!current)
        current = CreateEmpty("PoolingObject")->Add<PoolingManager>();
    return *current;
}

Ref<SceneObject> PoolingManager::GetInstance(SceneObject& original, int most) {
    Pool& pool = PoolOf(original);
    std::erase(pool.copies, nullptr);
    const int count = int(pool.copies.size());
    for (int tried = 0; tried < count; ++tried) {
        // The modulo also brings `latest` back into range when destroyed copies have been erased:
        // with `latest` at 4 and 3 copies left, the search looks at 1, 2 and 0.
        const int at = (pool.latest + tried) % count;
        if (!pool.copies[at]->IsActiveSelf())
            return pool.copies[pool.latest = at];
    }
    if (most == 0 || count < most) {
        const Ref<SceneObject> copy = CreateNewPoolObject(original, false);
        // Looked up again, because making the copy may add pools, and when `instances` grows,
        // `pool` no longer refers to anything.
        Pool& grown = PoolOf(original);
        grown.latest = std::min(grown.latest + 1, count);
        // Moves the new copy from the end to right behind the one that went out before it, which
        // keeps the order of going out. With A, B, C and `latest` at 1, the new N gives A, B, N,
        // C, and C is still the next to be taken back.
        std::rotate(grown.copies.begin() + grown.latest, grown.copies.end() - 1, grown.copies.end());
        return copy;
    }
    // With a positive limit there is at least one copy here, so the modulo has something to divide
    // by.
    pool.latest = (pool.latest + 1) % count;
    const Ref<SceneObject> first = pool.copies[pool.latest];
    Store(*first);
    return first;
}

void PoolingManager::CreatePoolObjectGroup(SceneObject& original, int prepool, bool requiresDelayedDisable) {
    if (std::ranges::any_of(instances, [&](const Pool& pool) { return pool.original.Get() == &original; }))
        return;
    // Enters the pool even if `prepool` is 0, so a later call for the same original does nothing.
    PoolOf(original);
    for (int i = 0; i < prepool; ++i)
        CreateNewPoolObject(original, requiresDelayedDisable);
}

Ref<SceneObject> PoolingManager::CreateNewPoolObject(SceneObject& original, bool requiresDelayedDisable) {
    const Ref<SceneObject> copy = Create(
        original, {.parent = object, .position = PoolingWorldPosition, .rotation = Quaternion::Identity});
    if (requiresDelayedDisable)
        Start(DisableLater(copy));
    else
        copy->SetActive(false);
    PoolOf(original).copies.push_back(copy);
    return copy;
}

void PoolingManager::SetupDestroyInToReset(SceneObject& copy, bool addDestroyIn, float defaultTime) {
    Ref<DestroyIn> life = copy.Get<DestroyIn>();
    if (!life && !addDestroyIn)
        return;
    if (!life) {
        life = copy.Add<DestroyIn>();
        life->seconds = defaultTime;
        // The scale is noted as it is now, so this has to be called before the caller scales the
        // copy.
        life->restoreScale = copy.transform.LocalScale();
    }
    life->disableOnly = true;
    life->reParent = object;
}

void PoolingManager::DestroyPoolObject(Ref<SceneObject> copy, float timeToDestroy) {
    if (!copy)
        return;
    if (timeToDestroy > 0) {
        Start(TakeBackLater(copy, timeToDestroy));
        return;
    }
    copy->Broadcast("Reset");
    Store(*copy);
}

void PoolingManager::RemoveInstanceFromObjectPool(Ref<SceneObject> copy) {
    for (Pool& pool : instances)
        std::erase(pool.copies, copy);
}

PoolingManager::Pool& PoolingManager::PoolOf(SceneObject& original) {
    for (Pool& pool : instances)
        if (pool.original.Get() == &original)
            return pool;
    return instances.emplace_back(Pool{original, {}});
}

Routine PoolingManager::DisableLater(Ref<SceneObject> copy) {
    co_await NextFrame();
    co_await NextFrame();
    if (copy)
        Store(*copy);
}

Routine PoolingManager::TakeBackLater(Ref<SceneObject> copy, float seconds) {
    co_await Seconds(seconds);
    // Without a time this takes the immediate path, which does nothing if the copy has been
    // destroyed meanwhile.
    DestroyPoolObject(copy);
}

void PoolingManager::Store(SceneObject& copy) {
    copy.SetParent(object);
    copy.SetActive(false);
}
