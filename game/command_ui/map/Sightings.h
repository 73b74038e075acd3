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
/// Those that are captured, taken or not, with their letters.
std::vector<Blips::Blip> Bases();
/// The living, but for this player and those bases; small ones first.
std::vector<Ref<ZelvorActor>> Others();

}  // namespace Sightings
