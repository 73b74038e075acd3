#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/time/Routine.h"
#include "game/match/waves/EnemyPool.h"
#include "game/spares/pools/PoolObject.h"

/// Makes the enemies of a level before they are needed, one after the other, so that none holds up a frame of
/// the battle. Whoever takes one switches it on; who has no more use for it gives it back. Kept for scenes
/// without a room.
class PoolManager : public EnemyPool {
public:
    static void Describe(ClassOf<PoolManager>& it);

    static inline Instance<PoolManager> instance;

    /// Counts instead of the pools below when there is one.
    Ref<PoolObject> dataBase;
    std::vector<PoolObject::Pool> pools;
    float timeBetweenInstantiations = 0.2f;

    /// New objects are being made, which should do so quietly.
    bool IsInstantiating() const { return instantiating; }

    /// The object that has been in this pool for the longest time; when all are out, it is taken from where
    /// it is. None while the pool isn't full yet, or when there is no such pool.
    ///
    /// In a room, the offline one too, nothing is used again: the master creates the template called like the
    /// tag for the room, and the others get none.
    Ref<SceneObject> SpawnFromPool(const std::string& tag, Vector3 position, Quaternion rotation) override;
    static void DeleteFromPool(SceneObject& one) { one.SetActive(false); }

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    Routine Fill();

    std::map<std::string, std::deque<Ref<SceneObject>>> poolDictionary;
    bool instantiating = false;
};
