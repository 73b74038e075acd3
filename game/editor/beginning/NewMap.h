#pragma once

#include <string>

#include "game/foundation/settings/GameModes.h"
#include "game/world/map/MapRecords.h"

/// A private map of this player, with an id of its own: flat land with all that a match of that mode needs,
/// its waves too. It isn't on the disk yet.
MapRecords::World NewMap(GameType mode, const std::string& title, const std::string& biome);
/// Nobody has changed its waves since.
bool HasFirstWaves(const MapRecords::World& map);
/// Somebody has added places from which aliens come.
bool HasMoreAlienStarts(const MapRecords::World& map);
