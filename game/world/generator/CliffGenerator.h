#pragma once

#include <vector>

#include "engine/maths/Random.h"
#include "game/world/generator/LandForm.h"
#include "game/world/generator/OpenGround.h"
#include "game/world/map/MapPresentation.h"

/// Sets the rocks, plants and landmarks of a generated world, below its object, and marks the solid ones on
/// the open ground.
class CliffGenerator : public Component {
public:
    static void Describe(ClassOf<CliffGenerator>& it);

    using Biome = MapPresentation::Biome;

    /// A wall gets rocks from this height on, in metres.
    float cliffMinHeigth = 2.5f;
    /// How wide they are, beside their template.
    float minScale = 0.85f, maxScale = 1.45f;
    /// A template that stands in the middle of the players' camp, and faces ahead.
    Ref<SceneObject> outpost;

    /// Along the walls of its terraces and its rim, as high as those are.
    void GenerateCliffs(const LandForm& land, Vector2 limits, const Biome& biome, Random& chance,
                        OpenGround& open);
    /// An outpost, a landmark, heaps of rocks for cover, and groves of the biome's props.
    void Dress(const LandForm& land, Vector2 limits, const Biome& biome, Random& chance, OpenGround& open);

private:
    void SetLandmark(const LandForm& land, Vector2 limits, const Biome& biome, Random& chance,
                     OpenGround& open);
    void SetRock(Vector3 foot, const Biome& biome, Random& chance, OpenGround& open);
    Ref<SceneObject> Set(const SceneObject& prop, Vector3 place, Vector3 angles, Vector3 scale);
    static void BlockBelow(const SceneObject& prop, OpenGround& open);
};

/// Where a generated world's ground is, above or below a place; none off the ground.
std::optional<Vector3> OnGeneratedGround(Vector3 place);
