/*
 * Goes once round a circle and keeps the points that have a free line from the centre, ground
 * below them and a way close by.
 */
#include "game/player/rig/StartRing.h"

#include <numbers>

#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"

std::vector<Vector3> GetPlayerSpawnPositions(int count, float radius, Vector3 center) {
    constexpr float EyeHeight = 1.5f, AnyDepth = 10000, WaysWithin = 0.2f;
    const Vector3 eyes = center + Vector3::Up * EyeHeight;
    std::vector<Vector3> places;
    for (int i = 0; i < count; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * float(i) / float(count);
        // For a count of 4 the directions are -x, -z, +x and +z, in this order.
        const Vector3 way{-std::cos(angle), 0, -std::sin(angle)};
        if (physics->Ray(eyes, way, radius, LayersForRays, Triggers::Skip))
            continue;
        if (const auto ground =
                physics->Ray(eyes + way * radius, -Vector3::Up, AnyDepth, LayersForRays, Triggers::Skip))
            if (const std::optional<Vector3> place = Paths::instance->NearestPoint(ground->point, WaysWithin))
                places.push_back(*place);
    }
    // May hold fewer places than count, or none.
    return places;
}
