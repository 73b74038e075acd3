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

    /// What people have built: the players' camp, and the monument that one sees from there. First, so that
    /// no rock goes through it.
    void Settle(const LandForm& land, const Biome::Land& style, OpenGround& open);
    /// Along the walls of its terraces and its rim, as high as those are.
    void GenerateCliffs(const LandForm& land, Vector2 limits, const Biome::Land& style, Random& chance,
                        OpenGround& open);
    /// Far ones, which nobody gets to. It leaves the others' dice alone.
    void SetHorizon(Vector2 limits, const Biome::Land& style, Random chance);
    /// A landmark, heaps of rocks for cover, and groves of what the biome and its land strew.
    void Dress(const LandForm& land, Vector2 limits, const Biome& biome, const Biome::Land& style,
               Random& chance, OpenGround& open);

    struct Circle {
        Vector3 middle;
        float radius;
    };

private:
    /// Before a wall, so tall above its foot.
    void SetCliff(const SceneObject& kind, Vector3 foot, float turn, float wide, float tall, float ownHeight,
                  const LandForm& land);
    /// A piece of it that lies below.
    void SetFallen(const SceneObject& kind, Vector3 place, const LandForm& land, Random& chance,
                   OpenGround& open);
    void SetLandmark(const LandForm& land, Vector2 limits, const Biome::Land& style, Random& chance,
                     OpenGround& open);
    /// One, and its company.
    void Plant(const Biome::Strewn& strewn, bool isSolid, Vector3 place, const LandForm& land, Random& chance,
               OpenGround& open);
    void SetRock(Vector3 foot, const Biome& biome, Random& chance, OpenGround& open);
    Ref<SceneObject> Set(const SceneObject& prop, Vector3 place, Vector3 angles, Vector3 scale);
    static std::vector<Circle> BlockBelow(const SceneObject& prop, OpenGround& open);
    bool IsBuiltUp(Vector3 place, float radius) const;

    std::vector<Circle> buildings;
};

/// Where a generated world's ground is, above or below a place; none off the ground.
std::optional<Vector3> OnGeneratedGround(Vector3 place);
