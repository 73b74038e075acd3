#pragma once

#include "engine/scenery/Material.h"
#include "game/world/map/MapRecords.h"

class TerrainGenerator;

// The two halves of a map's ground, north and south of its middle. They stand below one object, whose space
// is that of the played world, so that the same ground can be shown at any size.

/// Places them for the map's size, and cuts its holes.
void LayOutGround(const MapRecords::WorldTerrain& terrain, TerrainGenerator& left, TerrainGenerator& right);
/// Raises and paints them with the map's pictures. Throws `MapRefused` when one is damaged.
void LoadGround(const MapRecords::World& map, const MaterialAsset& material, TerrainGenerator& left,
                TerrainGenerator& right);
