#include "game/weapons/guns/ShotRay.h"

#include "engine/physics/Collider.h"
#include "game/actors/ZelvorActor.h"

std::optional<Hit> ShotRay::Cast() const {
    // Nearly always the first surface is the one, and asking for all costs much more.
    const std::optional<Hit> first = physics->Ray(origin, direction, range, layers);
    if (!first || IsStoppedBy(*first->collider))
        return first;
    for (const Hit& hit : physics->RayAll(origin, direction, range, layers))
        if (IsStoppedBy(*hit.collider))
            return hit;
    return std::nullopt;
}

bool ShotRay::IsStoppedBy(const Collider& collider) const {
    SceneObject& part = collider.object;
    if (collider.IsTrigger() && !part.Get<ITakeDamage>())
        return false;
    return part.Root() != carrier && (!shooter || ZelvorActor::Of(part) != shooter);
}
