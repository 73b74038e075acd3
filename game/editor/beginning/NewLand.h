#pragma once

#include <map>
#include <string>

#include "game/world/map/MapRecords.h"

/// Gives a new map a land that one wants to go on with: level ground where its match takes place, hills,
/// rocks and plants beside it, and a landmark; in space, a deck. All of it is what players make too, so they
/// change it as they like. Returns the files of the map, its record among them.
std::map<std::string, std::string> ShapeNewLand(MapRecords::World& map, unsigned seed);
/// In space: lays deck wherever a match on this map takes place, and none lies yet.
void LayDeck(MapRecords::World& map);
