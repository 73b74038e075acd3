/*
 * Looks for a landing place on three rings around the walkable point nearest to `feet`. Places too
 * close to aliens are dropped, and the rest are sorted by their distance from them. Then each is
 * probed from the sky in that order, and the first with reachable ground wins, so the casts and
 * path searches stop early.
 */
#include "game/actors/rewards/OpenPlace.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "engine/maths/Quaternion.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorActor.h"

namespace {

/// From there on, more room is no better.
constexpr float EnoughRoom = 16;

// The search radius is also the cap, so a place with no alien within 16 metres gives exactly 16
// and ties with others like it.
float RoomFromAliens(Vector3 place) {
    float room = EnoughRoom;
    for (const Ref<ZelvorActor>& actor : livingActors->Within(place, EnoughRoom))
        if (actor->teamId == ZelvorActor::AlienTeam)
            room = std::min(room, Distance(actor->transform.Position(), place));
    return room;
}

/// What a crate meets that falls there, if one can walk up to it.
std::optional<Vector3> GroundUnderSky(Vector3 start, Vector3 place, float skyHeight) {
    constexpr float HalfACrate = 1, Below = 20, Unevenness = 0.7f;
    // A hit means that something bars the straight way.
    if (Paths::instance->Ray(start, place))
        return {};
    const auto top = physics->SphereCast({place.x, skyHeight, place.z}, HalfACrate, -Vector3::Up,
                                         skyHeight - place.y + Below,
                                         LayersNamed({"Ground", "Default", "Minerals"}), Triggers::Skip);
    // A roof or rock stops the sphere first, and its top counts just when it is walkable within
    // 0.7 metres. `CanReach` then refuses a walkable roof to which no way leads up.
    const auto ground =
        top ? Paths::instance->NearestPoint({place.x, top->point.y, place.z}, Unevenness) : std::nullopt;
    return ground && Paths::instance->CanReach(start, *ground) ? ground : std::nullopt;
}

}  // namespace

std::optional<Vector3> OpenPlaceNear(Vector3 feet, float skyHeight) {
    constexpr float AboveGround = 8, Nearest = 12, Farthest = 22, Apart = 5, LeastRoom = 8;
    constexpr int Directions = 12;
    const std::optional<Vector3> start = Paths::instance->NearestPoint(feet, AboveGround);
    if (!start)
        return {};
    struct Candidate {
        Vector3 place;
        float room;
    };
    std::vector<Candidate> candidates;
    // Rings of 12, 17 and 22 metres, 36 places at most.
    for (float steps = Nearest; steps <= Farthest; steps += Apart)
        for (int i = 0; i < Directions; ++i) {
            const Quaternion direction = Quaternion::Euler(0, 360.0f / Directions * float(i), 0);
            const Vector3 place = *start + direction * (Vector3::Forward * steps);
            if (const float room = RoomFromAliens(place); room > LeastRoom)
                candidates.push_back({place, room});
        }
    // Stable, so that among places with equal room the nearer ring is tried first.
    std::ranges::stable_sort(candidates, std::greater(), &Candidate::room);
    for (const Candidate& candidate : candidates)
        if (const auto ground = GroundUnderSky(*start, candidate.place, skyHeight))
            return ground;
    return {};
}
