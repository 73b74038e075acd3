#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class TerrainGenerator;

/// Where a map's ground ends: unseen walls keep everybody in, and a bank, which is the `BuiltMesh` of its
/// object, leads down to the land around.
class MapEdge : public Component {
public:
    static void Describe(ClassOf<MapEdge>&) {}

    /// Once, when the halves have their heights; the limits are half the map's width along x and z.
    void Surround(const std::vector<Ref<TerrainGenerator>>& halves, Vector2 limits, bool hasBank);
    /// Only the bank, and as often as the heights change.
    void ShapeBank(const std::vector<Ref<TerrainGenerator>>& halves, Vector2 limits);

private:
    void AddWalls(Vector2 limits);
};
