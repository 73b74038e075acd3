#pragma once

#include <vector>

#include "game/command_ui/map/Blips.h"

class ZelvorActor;

/// What map and radar know of the match.
namespace Sightings {

/// East and north.
inline Vector2 OnGround(Vector3 point) {
    return {point.x, point.z};
}

/// Where the player stands and looks, also while it is a giant.
Blips::Blip Self();
/// For a player, where its head is.
Vector2 PlaceOf(ZelvorActor& actor);
/// Its form says what it is, and its colour whose.
Blips::Blip BlipOf(ZelvorActor& actor);
/// A tank or a mech that the player could get on and drive.
bool AwaitsDriver(const ZelvorActor& actor);
/// The living, but for this player; small ones first.
std::vector<Ref<ZelvorActor>> Others();

}  // namespace Sightings
