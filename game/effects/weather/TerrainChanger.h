#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Material.h"

/// Lets the mesh on its object wear one material after the other. Kept for comparing grounds.
class TerrainChanger : public Component {
public:
    static void Describe(ClassOf<TerrainChanger>& it);

    std::vector<MaterialAsset> posibleMaterials;
    int actualMaterial = 0;

    void ChangeTerrainMaterial();
};
