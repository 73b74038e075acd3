#include "game/world/generator/CliffGenerator.h"

#include <algorithm>

#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/world/terrain/TerrainGenerator.h"

std::optional<Vector3> OnGeneratedGround(Vector3 place) {
    const std::optional<Hit> hit =
        physics->Ray({place.x, 999, place.z}, -Vector3::Up, 1000, LayersNamed({"Ground"}));
    return hit && hit->object->Get<TerrainGenerator>() ? std::optional(hit->point) : std::nullopt;
}

void CliffGenerator::Describe(ClassOf<CliffGenerator>& it) {
    it.Field("cliffMinHeigth", &CliffGenerator::cliffMinHeigth);
    it.Field("greaterThan", &CliffGenerator::greaterThan);
    it.Field("minScale", &CliffGenerator::minScale);
    it.Field("maxScale", &CliffGenerator::maxScale);
}

void CliffGenerator::GenerateCliffs(const TerrainGenerator& half, const Biome& biome, Random& chance,
                                    OpenGround& open) {
    for (const Vector3 own : half.GetVertices())
        if (const Vector3 point = half.transform.PointToWorld(own);
            point.y >= cliffMinHeigth && chance.Float() > greaterThan)
            SetRock(point, {minScale, maxScale}, biome, chance, open);
}

void CliffGenerator::Dress(Vector2 limits, const Biome& biome, Random& chance, OpenGround& open) {
    constexpr float WallStep = 3.5f, Inset = 1, HeapsInAThousand = 0.45f, HeapRadius = 4;
    const Vector3 corner{limits.x - Inset, 0, limits.y - Inset};
    const Vector3 corners[] = {corner, {corner.x, 0, -corner.z}, -corner, {-corner.x, 0, corner.z}, corner};
    for (int side = 0; side < 4; ++side) {
        const Vector3 along = corners[side + 1] - corners[side];
        for (float gone = 0; gone < along.Length(); gone += WallStep)
            if (const std::optional<Vector3> foot =
                    OnGeneratedGround(corners[side] + along.Normalized() * gone))
                SetRock(*foot, {1.4f, 2.2f}, biome, chance, open);
    }

    const float thousands = limits.x * limits.y / 250;
    const auto anywhere = [&] {
        return Vector3{chance.Float(-limits.x, limits.x), 0, chance.Float(-limits.y, limits.y)};
    };
    for (int heap = 0; heap < int(thousands * HeapsInAThousand); ++heap) {
        const Vector3 middle = anywhere();
        for (int rocks = chance.Int(2, 6); rocks > 0; --rocks)
            if (const std::optional<Vector3> foot =
                    OnGeneratedGround(middle + chance.InSphere() * HeapRadius))
                SetRock(*foot, {0.55f, 1.3f}, biome, chance, open);
    }
    for (const Biome::Strewn& strewn : biome.strewn)
        for (int count = int(thousands * strewn.density); count > 0; --count) {
            const std::optional<Vector3> place = OnGeneratedGround(anywhere());
            const float turn = chance.Float(-180, 180), scale = chance.Float(strewn.scale.x, strewn.scale.y);
            if (place)
                Set(*strewn.prop, *place - Vector3::Up * (0.08f * scale), {0, turn, 0}, scale, open);
        }
}

void CliffGenerator::SetRock(Vector3 foot, Vector2 scales, const Biome& biome, Random& chance,
                             OpenGround& open) {
    constexpr float Sunk = 2.8f;
    const SceneObject& rock = chance.Float() > 0.3f ? *biome.rock : *biome.otherRock;
    const Vector3 angles{chance.Float(-15, 15), chance.Float(-180, 180), chance.Float(-15, 15)};
    Set(rock, foot - Vector3::Up * Sunk, angles, chance.Float(scales.x, scales.y), open);
}

void CliffGenerator::Set(const SceneObject& prop, Vector3 place, Vector3 angles, float scale,
                         OpenGround& open) {
    const Ref<SceneObject> copy =
        Create(prop, {object, place, Quaternion::Euler(angles), [&](SceneObject& made) {
                          made.transform.SetLocalScale(made.transform.LocalScale() * scale);
                      }});
    for (const Ref<Collider>& collider : copy->GetAllBelow<Collider>()) {
        // The box around what is turned is wider than the thing.
        const Bounds bounds = collider->WorldBounds();
        open.Block(bounds.Centre(), std::max(bounds.Size().x, bounds.Size().z) * 0.45f);
    }
}
