#include "game/player/movement/FlyingBody.h"

#include "engine/paths/Paths.h"
#include "engine/physics/Collider.h"
#include "game/match/GameControllerBase.h"

namespace {

// A ball so high above the feet meets walls, and the legs below it find the ground. It is narrower than a
// walker, or whoever takes off at a wall would start in that.
constexpr float ChestHeight = 1.2f, ChestRadius = 0.28f;
/// The middle of a ball of the same size around the head.
constexpr float HeadHeight = 1.5f;

/// What flights meet. The unseen walls around a level let rays pass, but not the player.
LayerMask Land() {
    return LayersNamed({"Ground", "TeleportPoints", "NotWalkable", "Minerals", "Ignore Raycast"});
}

/// Where players start; none in scenes without a match, nor while a level ends.
std::optional<Vector3> Home() {
    if (!GameControllerBase::instance || GameControllerBase::instance->playerSpawnLocationsA.empty())
        return std::nullopt;
    const auto& start = GameControllerBase::instance->playerSpawnLocationsA.front();
    return start ? std::optional(start->transform.Position()) : std::nullopt;
}

}  // namespace

// ---- Around it

std::optional<Hit> FlyingBody::WallAhead(Vector3 feet, Vector3 way) const {
    const Vector3 chest = feet + Vector3::Up * ChestHeight, head = feet + Vector3::Up * HeadHeight;
    std::optional<Hit> nearest;
    for (const std::optional<Hit>& wall :
         {Probe(chest, ChestRadius, way), Probe(chest, 0, way), Probe(head, ChestRadius, way)})
        if (wall && (!nearest || wall->distance < nearest->distance))
            nearest = wall;
    return nearest;
}

bool FlyingBody::IsInTheOpen(Vector3 feet, Vector3 way) const {
    constexpr float Half = (HeadHeight + ChestRadius) / 2, Margin = 0.05f;
    const Vector3 middle = feet + Vector3::Up * Half;
    return physics
        ->InCapsule(middle, middle + way, Half + Margin, Land() | LayersNamed({"Default", "Alive"}),
                    Triggers::Skip)
        .empty();
}

std::optional<Hit> FlyingBody::RimAhead(Vector3 feet, Vector3 wall) const {
    // In metres, from the feet.
    constexpr float Reach = 1.5f, Beyond = 0.6f, Below = 0.1f;
    const Vector3 over = Vector3::Up * (Reach + ChestRadius), onto = wall * Beyond;
    const std::optional<Hit> rim = Probe(feet + over + onto, 0, -(over + Vector3::Up * Below));
    const Vector3 chest = feet + Vector3::Up * ChestHeight;
    if (!rim || Probe(chest, ChestRadius, feet + over - chest) || Probe(feet + over, ChestRadius, onto) ||
        Probe(feet + over, 0, onto))
        return std::nullopt;
    // And stand there.
    const Vector3 knees = rim->point + Vector3::Up * (ChestRadius * 2);
    return Probe(knees, ChestRadius, Vector3::Up * (HeadHeight - ChestRadius * 2)) ? std::nullopt : rim;
}

std::optional<Hit> FlyingBody::GroundAt(Vector3 feet) const {
    return Probe(feet + Vector3::Up * ChestHeight, 0, -Vector3::Up * ChestHeight);
}

bool FlyingBody::HasRoomAbove(Vector3 feet, float ground) const {
    const float rise = ground - feet.y + HeadHeight - ChestHeight;
    return !Probe(feet + Vector3::Up * ChestHeight, ChestRadius, Vector3::Up * rise);
}

bool FlyingBody::IsBelowDeck(Vector3 feet, Vector3 launch, float speed) const {
    // From beyond what the player carries.
    constexpr float Step = 0.1f, Underside = -0.7f, ArmsLength = 0.9f;
    Vector3 head = feet + Vector3::Up * HeadHeight + launch * ArmsLength;
    for (Vector3 velocity = launch * speed; velocity.y > 0; velocity += physics->Gravity() * Step) {
        const Vector3 way = velocity * Step;
        if (const std::optional<Hit> hit = Probe(head, ChestRadius, way))
            return hit->normal.y < Underside &&
                   !(LayerBit(hit->collider->object.layer) & LayersNamed({"Ground"}));
        head += way;
    }
    return false;
}

bool FlyingBody::IsHemmedIn(Vector3 feet, float within) const {
    for (int degrees = 0; degrees < 360; degrees += 45)
        if (!WallAhead(feet, Quaternion::Euler(0, float(degrees), 0) * Vector3::Forward * within))
            return false;
    return true;
}

bool FlyingBody::StandsOnLand(Vector3 feet) const {
    const std::optional<Hit> floor =
        Probe(feet + Vector3::Up * ChestHeight, 0, -Vector3::Up * (ChestHeight + 1));
    return floor && !(LayerBit(floor->collider->object.layer) & LayersNamed({"Alive", "TeleportPoints"}));
}

std::optional<Hit> FlyingBody::Probe(Vector3 from, float radius, Vector3 way) const {
    if (IsNear(way, Vector3::Zero))
        return std::nullopt;
    const auto cast = [&](LayerMask layers) {
        return radius > 0
                   ? physics->SphereCast(from, radius, way.Normalized(), way.Length(), layers, Triggers::Skip)
                   : physics->Ray(from, way.Normalized(), way.Length(), layers, Triggers::Skip);
    };
    const LayerMask land = Land();
    std::optional<Hit> hit = cast(land | LayersNamed({"Default"}));
    if (hit && hit->object->Root().Get() == &own)
        hit = cast(land);
    // Buildings share their layer with all that moves, and a crowd must not hold up a flight.
    const std::optional<Hit> building = cast(LayersNamed({"Alive"}));
    return building && !building->collider->Body() && (!hit || building->distance < hit->distance) ? building
                                                                                                   : hit;
}

// ---- On from there

bool FlyingBody::LeadsDown(Vector3 feet, Vector3 ahead) const {
    // In metres. A slope may lie between the edge and the ground below.
    constexpr float Deepest = 25, BesideWays = 1.5f, Lower = 0.5f;
    const Vector3 chest = feet + Vector3::Up * ChestHeight;
    for (const float far : {1.0f, 2.0f, 4.0f, 7.0f, 11.0f}) {
        if (WallAhead(feet, ahead * far))
            return false;
        const std::optional<Hit> below = Probe(chest + ahead * far, 0, -Vector3::Up * Deepest);
        const std::optional<Vector3> ground =
            below ? Paths::instance->NearestPoint(below->point, BesideWays) : std::nullopt;
        if (ground && ground->y < feet.y - Lower && LeadsHome(*ground))
            return true;
    }
    return false;
}

std::optional<Hit> FlyingBody::BorderBefore(Vector3 place) {
    // Nothing else that is unseen is so high.
    constexpr float AboveAll = 120;
    const std::optional<Vector3> home = Home();
    if (!home)
        return std::nullopt;
    const Vector3 way = (place - *home).Flat();
    return physics->Ray(home->Flat() + Vector3::Up * AboveAll, way, way.Length(),
                        LayersNamed({"Ignore Raycast"}), Triggers::Skip);
}

bool FlyingBody::LeadsHome(Vector3 ground) {
    const std::optional<Vector3> home = Home();
    return !home || Paths::instance->CanReach(ground, *home);
}

std::optional<Vector3> FlyingBody::NearestWayHome(Vector3 feet) {
    constexpr float Within = 12;
    for (const float radius : {0.0f, 6.0f, 12.0f, 18.0f, 24.0f})
        for (int degrees = 0; degrees < 360; degrees += 45) {
            const Vector3 aside = Quaternion::Euler(0, float(degrees), 0) * Vector3::Forward * radius;
            const std::optional<Vector3> ground = Paths::instance->NearestPoint(feet + aside, Within);
            if (ground && LeadsHome(*ground))
                return ground;
        }
    return Home();
}
