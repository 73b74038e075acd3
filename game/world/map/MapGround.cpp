/*
 * Sets up the two square halves of a map's ground from its record. LayOutGround gives them
 * position, cell size and holes and then rebuilds their meshes, while LoadGround gives them a
 * material and the heights, splat and shadow pictures stored under the map's UID.
 */
#include "game/world/map/MapGround.h"

#include "game/world/terrain/TerrainGenerator.h"

void LayOutGround(const MapRecords::WorldTerrain& terrain, TerrainGenerator& left, TerrainGenerator& right) {
    // The limits are half extents: with limits.x at 100 and 200 cells along x, each cell is 2 *
    // 100 / 200 = 1 wide.
    const Vector2 limits = terrain.Limits();
    // Each half is a square, and is turned half around.
    left.transform.SetLocalPosition({limits.x, 0, limits.y});
    right.transform.SetLocalPosition({limits.x, 0, 0});
    left.holesIndex = terrain.holesIndexL;
    right.holesIndex = terrain.holesIndexR;
    // A map no longer than it is wide fits on the left half alone.
    right.object.SetActive(limits.y > limits.x);
    for (TerrainGenerator* half : {&left, &right}) {
        half->size = 2 * limits.x / float(half->xSize);
        half->RefreshMesh();
    }
}

void LoadGround(const MapRecords::World& map, const MaterialAsset& material, TerrainGenerator& left,
                TerrainGenerator& right) {
    const MapRecords::WorldTerrain& files = map.terrain;
    // Set before the height maps are loaded, since it tells which kind of heights they hold.
    left.hasFineHeights = right.hasFineHeights = files.hasFineHeights;
    left.InitTerrainWithMaterial(material);
    right.InitTerrainWithMaterial(material);
    left.LoadHeightMap(map.UID, files.heightMapFileNameL);
    right.LoadHeightMap(map.UID, files.heightMapFileNameR);
    left.LoadSplatMap(map.UID, files.splatMapFileNameL);
    right.LoadSplatMap(map.UID, files.splatMapFileNameR);
    left.LoadShadowMap(map.UID, files.shadowMapFileNameL);
    right.LoadShadowMap(map.UID, files.shadowMapFileNameR);
    // Also without a picture of its own it has to meet the left one.
    right.RefreshMesh();
}
