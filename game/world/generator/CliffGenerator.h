#pragma once

#include <vector>

#include "engine/maths/Random.h"
#include "game/world/generator/OpenGround.h"
#include "game/world/map/MapPresentation.h"

/// Sets the rocks and plants of a generated world, below its object, and marks the solid ones on the open
/// ground.
class CliffGenerator : public Component {
public:
    static void Describe(ClassOf<CliffGenerator>& it);

    using Biome = MapPresentation::Biome;

    /// Each point of the ground from this height on gets a rock when a draw is greater than that.
    float cliffMinHeigth = 14, greaterThan = 0.82f;
    float minScale = 1, maxScale = 3;

    void GenerateCliffs(const TerrainGenerator& half, const Biome& biome, Random& chance, OpenGround& open);
    /// A wall of rocks along the map's edge, heaps of them for cover, and the biome's props.
    void Dress(Vector2 limits, const Biome& biome, Random& chance, OpenGround& open);

private:
    void SetRock(Vector3 foot, Vector2 scales, const Biome& biome, Random& chance, OpenGround& open);
    void Set(const SceneObject& prop, Vector3 place, Vector3 angles, float scale, OpenGround& open);
};

/// Where a generated world's ground is, above or below a place; none off the ground.
std::optional<Vector3> OnGeneratedGround(Vector3 place);
