#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// Keeps what weapons need many times a second, such as flashes and casings, for this player alone. A copy is
/// free while it is inactive:
///
///     PoolingManager& pool = PoolingManager::instance();
///     const Ref<SceneObject> flash = pool.GetInstance(*flashTemplate);
///     pool.SetupDestroyInToReset(*flash);
///     flash->transform.SetPosition(muzzle);
///     flash->SetActive(true);
class PoolingManager : public Component {
public:
    static void Describe(ClassOf<PoolingManager>&) {}

    /// Made when it is first asked for; it ends with its scene.
    static PoolingManager& instance();

    /// A free copy; the same one again until that is activated. Once so many are out, if that isn't 0, the
    /// one that went first comes back for it.
    Ref<SceneObject> GetInstance(SceneObject& original, int most = 0);
    /// Makes so many ahead, unless there is a pool for it already.
    void CreatePoolObjectGroup(SceneObject& original, int prepool, bool requiresDelayedDisable = false);
    /// With the delay it first runs for two frames, far below the level.
    Ref<SceneObject> CreateNewPoolObject(SceneObject& original, bool requiresDelayedDisable);

    /// Lets its `DestroyIn` hand it back instead of destroying it. One that has none may be given one.
    void SetupDestroyInToReset(SceneObject& copy, bool addDestroyIn = false, float defaultTime = 5);
    /// Hands it back, at once or after some seconds; it and all below it get the message "Reset".
    void DestroyPoolObject(Ref<SceneObject> copy, float timeToDestroy = -1);
    /// The copy is the caller's from now on.
    void RemoveInstanceFromObjectPool(Ref<SceneObject> copy);

private:
    struct Pool {
        Ref<SceneObject> original;
        std::vector<Ref<SceneObject>> copies;
        /// The one that went out last; behind it, and round from the end, the one that went first.
        int latest = 0;
    };

    /// Good until the next copy is made, whose hooks may ask for other pools.
    Pool& PoolOf(SceneObject& original);
    Routine DisableLater(Ref<SceneObject> copy);
    Routine TakeBackLater(Ref<SceneObject> copy, float seconds);
    void Store(SceneObject& copy);

    static inline Instance<PoolingManager> current;
    std::vector<Pool> instances;
};
