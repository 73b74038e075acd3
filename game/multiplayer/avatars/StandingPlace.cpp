/*
 * Looks for a free spot near a spawn point by walking to the candidates in turn: one ray along the
 * way feels for walls, a second one downwards finds the ground, and what it hits is then compared
 * with where the characters stand.
 */
#include "game/multiplayer/avatars/StandingPlace.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"

namespace {

// In metres.
constexpr float ElbowRoom = 0.8f;
constexpr float BodyRadius = 0.4f;
/// Walls are felt for at this height, and the ground may be that much higher or lower.
constexpr float Waist = 1;

bool IsTaken(Vector3 place) {
    return std::ranges::any_of(FindAll<ZelvorCharacter>(), [&](const Ref<ZelvorCharacter>& character) {
        return Distance(character->transform.Position(), place) < ElbowRoom;
    });
}

std::optional<Vector3> WalkTo(Vector3 from, Vector3 way) {
    if (way == Vector3::Zero)
        return from;
    const Vector3 waist = from + Vector3::Up * Waist;
    // The ray goes on for a body's radius past the target, so a place 0.3 m in front of a wall is
    // refused although the way to it is free.
    if (physics->Ray(waist, way, way.Length() + BodyRadius, LayersForRays, Triggers::Skip))
        return std::nullopt;
    const auto ground = physics->Ray(waist + way, -Vector3::Up, 2 * Waist, LayersForRays, Triggers::Skip);
    return ground ? std::optional(ground->point) : std::nullopt;
}

}  // namespace

Vector3 FindStandingPlace(const Transform& spawn, const std::vector<Vector3>& places, int rank) {
    for (std::size_t tried = 0; tried < places.size(); ++tried) {
        // The rank only shifts where the search begins: with 4 places and rank 6 the order is 2,
        // 3, 0, 1.
        const Vector3 way = spawn.DirectionToWorld(places[(rank + tried) % places.size()]);
        if (const std::optional<Vector3> place = WalkTo(spawn.Position(), way); place && !IsTaken(*place))
            return *place;
    }
    return spawn.Position();
}
