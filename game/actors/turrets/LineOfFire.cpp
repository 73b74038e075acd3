/*
 * Casts a ray through the layers that can stop a shot and returns the first hit that StopsShot
 * accepts, or none. This counts on RayAll giving the hits from near to far.
 */
#include "game/actors/turrets/LineOfFire.h"

#include "engine/physics/Collider.h"
#include "game/actors/ZelvorActor.h"

namespace {

bool StopsShot(const Collider& collider, Ref<ZelvorActor> shooter) {
    const Ref<ZelvorActor> actor = ZelvorActor::Of(collider.object);
    if (collider.IsTrigger() && !collider.object.Get<ITakeDamage>())
        return false;
    // What has no actor, such as bare ground, stops it. Without a shooter there is no side to
    // compare, so even the dead stop it.
    if (!actor || !shooter)
        return true;
    if (actor == shooter || actor->IsDead || actor->actorType == ZelvorActor::ActorType::Reward)
        return false;
    return actor->teamId != shooter->teamId || actor->actorType == ZelvorActor::ActorType::Structure;
}

}  // namespace

std::optional<Hit> FirstInLineOfFire(Vector3 from, Vector3 direction, float length,
                                     Ref<ZelvorActor> shooter) {
    static PerGame<LayerMask> solid;
    if (*solid == 0)
        *solid = LayersNamed({"Default", "Alive", "Minerals", "TeleportPoints", "Ground", "EnergyShield",
                              "EditedTerrain", "NotWalkable"});
    for (const Hit& hit : physics->RayAll(from, direction, length, *solid))
        if (StopsShot(*hit.collider, shooter))
            return hit;
    return std::nullopt;
}
