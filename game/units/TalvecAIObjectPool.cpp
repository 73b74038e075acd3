/*
 * Lends out copies of a template and takes them back, with one list of free copies for each
 * template's address. `Spawn` takes a copy off the list and `GoBack` returns it, by way of
 * `Despawn` or of the delay that `SpawnEffect` starts. `isFree` tells on which side a copy is.
 */
#include "game/units/TalvecAIObjectPool.h"

#include <map>

#include "engine/PerGame.h"
#include "engine/log/Log.h"
#include "engine/objects/Create.h"

namespace {

// `made` only grows: it numbers the names and ends the first filling, and isn't the number of
// copies that still exist.
struct EffectPool {
    std::vector<Ref<TalvecAIPoolMember>> free;
    int made = 0;
};

PerGame<std::map<const SceneObject*, EffectPool>> effectPools;

void AddCopy(EffectPool& pool, SceneObject& original) {
    const Ref<SceneObject> copy =
        Create(original, {.prepare = [](SceneObject& made) { made.SetActive(false); }});
    copy->SetName(original.Name() + " (" + std::to_string(++pool.made) + ")");
    const Ref<TalvecAIPoolMember> member = copy->Add<TalvecAIPoolMember>();
    member->original = original;
    pool.free.push_back(member);
}

}  // namespace

Ref<SceneObject> TalvecAIObjectPool::Spawn(SceneObject& original, Vector3 position, Quaternion rotation) {
    EffectPool& pool = (*effectPools)[&original];
    // Those of an earlier scene are gone, and its originals may have left their address to others.
    std::erase_if(pool.free, [](const auto& member) { return !member || !member->original; });
    // The first request makes three copies and leaves two free. Once three are made, a request
    // that finds none free adds just one.
    while (pool.free.empty() || pool.made < DEFAULT_POOL_SIZE)
        AddCopy(pool, original);

    TalvecAIPoolMember& member = *pool.free.back();
    pool.free.pop_back();
    member.isFree = false;
    // `GoBack` has taken the copy off any parent, so its local place is its place in the world.
    // The scale is set anew in case the last use changed it.
    member.transform.SetLocalPlace(position, rotation, original.transform.LocalScale());
    member.object.SetActive(true);
    return member.object;
}

Ref<SceneObject> TalvecAIObjectPool::SpawnEffect(SceneObject& original, Vector3 position, Quaternion rotation,
                                                 float SecondsToDespawn) {
    const Ref<SceneObject> copy = Spawn(original, position, rotation);
    copy->Get<TalvecAIPoolMember>()->Delay(SecondsToDespawn, &TalvecAIPoolMember::GoBack);
    return copy;
}

void TalvecAIObjectPool::Despawn(SceneObject& copy) {
    if (const Ref<TalvecAIPoolMember> member = copy.Get<TalvecAIPoolMember>()) {
        member->GoBack();
        return;
    }
    LogWarning("Object '" + copy.Name() + "' wasn't spawned from a pool. Destroying it instead.");
    copy.Destroy();
}

void TalvecAIPoolMember::GoBack() {
    // A copy sent back early may still have its delay running, which would otherwise end its next
    // use too soon.
    CancelDelays(&TalvecAIPoolMember::GoBack);
    // Going back twice does nothing; listed twice, the copy would be handed to two users at once.
    if (std::exchange(isFree, true))
        return;
    object.SetParent(nullptr);
    object.SetActive(false);
    (*effectPools)[original.Get()].free.push_back(*this);
}
