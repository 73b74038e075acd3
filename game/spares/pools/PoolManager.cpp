/*
 * Makes the objects of its pools over many frames, then hands them out in turn. Fill enters a pool
 * in poolDictionary only once all its objects exist, so SpawnFromPool finds none before that. A
 * queue holds the objects in use too, with the one taken longest ago at the front.
 */
#include "game/spares/pools/PoolManager.h"

#include <stdexcept>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"

void PoolManager::Describe(ClassOf<PoolManager>& it) {
    it.Field("dataBase", &PoolManager::dataBase);
    it.Field("pools", &PoolManager::pools);
    it.Field("timeBetweenInstantiations", &PoolManager::timeBetweenInstantiations);
}

void PoolManager::OnCreated() {
    if (instance) {
        object.Destroy();
        return;
    }
    instance = *this;
    EnemyPool::instance = *this;
    if (dataBase)
        pools = dataBase->pools;
}

void PoolManager::OnFirstFrame() {
    Start(Fill());
}

Routine PoolManager::Fill() {
    instantiating = true;
    // The loop holds references into pools while it waits, so that list must not change until it
    // ends.
    for (const PoolObject::Pool& pool : pools) {
        std::deque<Ref<SceneObject>> objects;
        for (int i = 0; i < pool.size; ++i) {
            objects.push_back(Create(*pool.prefab));
            objects.back()->SetActive(false);
            co_await Seconds(timeBetweenInstantiations);
        }
        if (!poolDictionary.emplace(pool.tag, std::move(objects)).second)
            throw std::runtime_error("Two pools have the tag " + pool.tag);
    }
    instantiating = false;
}

Ref<SceneObject> PoolManager::SpawnFromPool(const std::string& tag, Vector3 position, Quaternion rotation) {
    const auto pool = poolDictionary.find(tag);
    if (pool == poolDictionary.end())
        return {};
    std::deque<Ref<SceneObject>>& objects = pool->second;
    // Destroyed objects are dropped once they reach the front.
    while (!objects.empty() && !objects.front())
        objects.pop_front();
    if (objects.empty())
        return {};
    // Even in a room the tag must name a pool with a living object, though that object stays
    // unused.
    if (network->Client().IsConnected())
        return network->Room().IsMaster() ? network->Create(tag, position, rotation, OwnedBy::Room) : nullptr;

    const Ref<SceneObject> next = objects.front();
    objects.pop_front();
    objects.push_back(next);

    const Ref<Agent> agent = next->Get<Agent>();
    // An agent is warped so that it drops its old way; the plain position serves where that fails.
    if (!agent || !agent->Warp(position))
        next->transform.SetPosition(position);
    next->SetActive(true);
    next->transform.SetRotation(rotation);
    return next;
}
