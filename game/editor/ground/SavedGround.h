#pragma once

#include "game/editor/ground/GroundSheet.h"
#include "game/world/map/MapRecords.h"

// The ground of a map that `ReadMap` or `FindMap` has just returned, as its files hold it.

/// Where a picture is missing or damaged, the land is flat.
GroundSheet ReadGround(const MapRecords::World& map);
/// Adds what the land was like at other sizes.
void ReadOtherSizes(GroundSheet& sheet, const std::string& uid);
/// From 1 to 5.
int SizeOfLand(const MapRecords::WorldTerrain& terrain);
