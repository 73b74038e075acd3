#pragma once

#include <string>

#include "game/world/map/MapRecords.h"

// A part of a map's record is named by the keys and places that lead to it: "title",
// "gameplayParameters/respawnTime", "stages/0/Waves/waves/2". A "-" is the place behind the last one of a
// list.

/// What is there, as JSON text; empty when there is no such part.
std::string ReadPart(const MapRecords::World& map, const std::string& part);
/// Takes the value from JSON text; an empty one takes the part out of its list. Returns why it can't be, such
/// as that there is no such part; the record then stays as it is.
std::string WritePart(MapRecords::World& map, const std::string& part, const std::string& json);
