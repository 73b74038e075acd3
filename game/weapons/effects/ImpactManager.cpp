/*
 * Places the marks and sprays of bullets. Place takes a copy from the pool, lets ApplyImpact
 * choose which of its children show, lays it on the surface, hangs it on things that can move, and
 * switches it on. The choice rests on the layer, shape and actor of what was hit, and on whether
 * it is this peer's own player.
 */
#include "game/weapons/effects/ImpactManager.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/Dice.h"
#include "game/interaction/pool/PoolingManager.h"
#include "game/weapons/WeaponLayers.h"

namespace {

/// Of a kind, at once; in the heat of a battle the oldest make room.
constexpr int MostMarks = 150;

/// Decks and floors are on its layer too. Land is a mesh, or wider than any of them.
bool IsLand(const Collider& collider) {
    constexpr float WidestFloor = 100;
    // Only the width along x is measured: without a surface, a box 80 m wide counts as a floor and
    // one of 120 m as land.
    return collider.object.layer == WeaponLayers::Ground &&
           (collider.Surface() || collider.WorldBounds().Size().x > WidestFloor);
}

}  // namespace

void ImpactManager::Describe(ClassOf<ImpactManager>& it) {
    it.Field("impact", &ImpactManager::impact);
    it.Field("checkPlayer", &ImpactManager::checkPlayer);
    it.Field("dent", &ImpactManager::dent);
    it.Field("dimple", &ImpactManager::dimple);
    it.Field("ground", &ImpactManager::ground);
    it.Field("chitin", &ImpactManager::chitin);
    it.Field("metal", &ImpactManager::metal);
}

// The hit must have a collider, which Place checks before it calls. Each child that is set gets
// switched on or off every time, because a copy from the pool still shows what its last hit chose.
void ImpactManager::ApplyImpact(const Hit& hit) {
    SceneObject& target = hit.collider->object;
    const Ref<ZelvorActor> actor = ZelvorActor::Of(target);
    const bool isBody = target.layer == WeaponLayers::Alive;
    // The local player's own body, which gets no spray at all.
    const bool isOwnBody = isBody && actor && actor.Get() == ZelvorCharacter::Local().Get();
    if (impact)
        impact->SetActive(checkPlayer ? !isOwnBody : !isBody);
    const bool isLand = IsLand(*hit.collider);
    if (dent)
        dent->SetActive(!isLand);
    if (dimple)
        dimple->SetActive(isLand);

    const bool isAlien = actor && actor->actorType == ZelvorActor::ActorType::Alien;
    // Aliens are asked for first, then land, and all the rest gets metal, the bodies of other
    // players included. An alien hit without a chitin child shows no spray, as there is no falling
    // back to another.
    const Ref<SceneObject> spray = isAlien ? chitin : isLand ? ground : metal;
    for (const Ref<SceneObject>& kind : {ground, chitin, metal})
        if (kind)
            kind->SetActive(kind == spray && !isOwnBody);
}

void ImpactManager::Place(Ref<SceneObject> original, const Hit& hit) {
    // A hit without a collider gives nothing to choose by or to hang on.
    if (!original || !hit.collider)
        return;
    PoolingManager& pool = PoolingManager::instance();
    const Ref<SceneObject> copy = pool.GetInstance(*original, MostMarks);
    pool.SetupDestroyInToReset(*copy, true);
    if (const Ref<ImpactManager> manager = copy->Get<ImpactManager>())
        manager->ApplyImpact(hit);

    // Marks that overlap would flicker at the same height.
    copy->transform.SetPlace(hit.point + hit.normal * dice->Float(0.005f, 0.007f),
                             Quaternion::Look(hit.normal) * Quaternion::Euler(0, 0, dice->Float(0, 360)));
    // Things with a body take the mark along when they move; what is alive doesn't. A scaled
    // parent would stretch the mark, so there it stays loose in the world.
    const bool canMove = hit.collider->Body() && hit.collider->object.layer != WeaponLayers::Alive;
    if (canMove && IsNear(hit.object->transform.WorldScale(), Vector3::One))
        copy->SetParent(hit.object);
    // Last, so that the copy isn't seen at its former place or with its former look.
    copy->SetActive(true);
}
