/*
 * Casts a ray straight down on the ordinary layers, then lets a collider without a body in the
 * built layers take over, searching no deeper than the first hit.
 */
#include "engine/ragdolls/SolidGround.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

std::optional<Ground::Footing> SolidGround::Below(Vector3 point, float depth) {
    auto hit = physics->Ray(point, -Vector3::Up, depth, LayersNamed(layers), Triggers::Skip);
    if (!builtLayers.empty())
        for (const Hit& built : physics->RayAll(point, -Vector3::Up, hit ? hit->distance : depth,
                                                LayersNamed(builtLayers), Triggers::Skip))
            if (!built.collider->Body()) {
                hit = built;
                break;
            }
    if (!hit)
        return {};
    return Footing{hit->point, hit->normal};
}
