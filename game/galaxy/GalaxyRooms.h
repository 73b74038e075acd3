#pragma once

#include <vector>

#include "engine/rooms/RoomData.h"

struct GalaxyPlanet;

/// Who fights on a planet now. While the room service isn't there, nobody does.
namespace GalaxyRooms {

/// Those that say so, and those on one of its missions.
std::vector<ListedRoom> On(const GalaxyPlanet& planet);
int CountPlayers(const GalaxyPlanet& planet);

}  // namespace GalaxyRooms
