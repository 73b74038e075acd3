#include "engine/ragdolls/SolidGround.h"

#include "engine/physics/Physics.h"

std::optional<Ground::Footing> SolidGround::Below(Vector3 point, float depth) {
    const auto hit = physics->Ray(point, -Vector3::Up, depth, LayersNamed(layers), Triggers::Skip);
    if (!hit)
        return {};
    return Footing{hit->point, hit->normal};
}
