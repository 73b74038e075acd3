/*
 * Steps through a list of materials and puts the next one on the mesh.
 */
#include "game/effects/weather/TerrainChanger.h"

#include "engine/scenery/Drawn.h"

void TerrainChanger::Describe(ClassOf<TerrainChanger>& it) {
    it.Field("posibleMaterials", &TerrainChanger::posibleMaterials);
    it.Method("ChangeTerrainMaterial", &TerrainChanger::ChangeTerrainMaterial);
}

void TerrainChanger::ChangeTerrainMaterial() {
    // With three materials the calls give 1, 2, 0, 1, so the first call skips number 0.
    actualMaterial = actualMaterial + 1 < std::ssize(posibleMaterials) ? actualMaterial + 1 : 0;
    object.Get<Drawn>()->material = posibleMaterials.at(actualMaterial);
}
