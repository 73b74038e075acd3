#include "game/world/generator/CliffGenerator.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Noise.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

Vector3 AnywhereWithin(Vector2 limits, Random& chance) {
    const float x = chance.Float(-limits.x, limits.x);
    return {x, 0, chance.Float(-limits.y, limits.y)};
}

float LowestAround(const LandForm& land, Vector3 place, float radius) {
    float lowest = land.HeightAt(place);
    for (int way = 0; way < 360; way += 45)
        lowest = std::min(lowest,
                          land.HeightAt(place + Quaternion::Euler(0, float(way), 0) * Vector3{0, 0, radius}));
    return lowest;
}

}  // namespace

std::optional<Vector3> OnGeneratedGround(Vector3 place) {
    const std::optional<Hit> hit =
        physics->Ray({place.x, 999, place.z}, -Vector3::Up, 1000, LayersNamed({"Ground"}));
    return hit && hit->object->Get<TerrainGenerator>() ? std::optional(hit->point) : std::nullopt;
}

void CliffGenerator::Describe(ClassOf<CliffGenerator>& it) {
    it.Field("cliffMinHeigth", &CliffGenerator::cliffMinHeigth);
    it.Field("minScale", &CliffGenerator::minScale);
    it.Field("maxScale", &CliffGenerator::maxScale);
    it.Field("outpost", &CliffGenerator::outpost);
}

void CliffGenerator::GenerateCliffs(const LandForm& land, Vector2 limits, const Biome& biome, Random& chance,
                                    OpenGround& open) {
    constexpr float DrawsPerMetre = 0.7f, Steep = 1, Reach = 4, Sunk = 0.6f;
    /// Of the largest rock, before it is widened.
    constexpr float FootRadius = 4.6f;
    // The rocks of the rim rise to peaks here and there, or it would be one even belt.
    constexpr float RimWidth = 13, BetweenPeaks = 22, Highest = 1.3f;
    const float peaks = Random(chance).Float(0, 900);
    std::vector<Vector3> taken;
    for (int draws = int(4 * limits.x * limits.y * DrawsPerMetre); draws > 0; --draws) {
        const Vector3 place = AnywhereWithin(limits, chance);
        const Vector2 rise = land.RiseAt(place);
        const float steepness = rise.Length();
        if (steepness < Steep)
            continue;
        const Vector3 uphill = Vector3{rise.x, 0, rise.y} / steepness;
        const float foot = land.HeightAt(place - uphill * Reach), top = land.HeightAt(place + uphill * Reach),
                    share = InverseBlend(foot, top, land.HeightAt(place));
        const float wide = chance.Float(minScale, maxScale), apart = biome.land.cliffSpacing * wide;
        if (top - foot < cliffMinHeigth || share < 0.45f || share > 0.8f ||
            std::ranges::any_of(taken, [&](Vector3 other) { return (other - place).Length() < apart; }))
            continue;
        taken.push_back(place);
        // Where the slope goes on below, its front would hang in the air.
        const float root = std::min(foot, LowestAround(land, place, FootRadius * wide));
        const bool isAtRim = std::min(limits.x - std::abs(place.x), limits.y - std::abs(place.z)) < RimWidth;
        const float noise = Noise(place.x / BetweenPeaks + peaks, place.z / BetweenPeaks),
                    peak = isAtRim ? Highest * InverseBlend(0.42f, 0.76f, noise) : 0;
        const float high = (foot - root + (top - foot) * (chance.Float(0.85f, 1.25f) + peak) + 2 * Sunk) /
                           biome.land.cliffRockHeight;
        const float turn = std::atan2(-uphill.x, -uphill.z) * ToDegrees + chance.Float(-16, 16);
        Set(*chance.Pick(biome.land.cliffs), {place.x, root - Sunk, place.z}, {0, turn, 0},
            {wide, high, wide});
        // The wall is steep, and only half of each rock's depth stands out of it.
        const Vector3 along{uphill.z, 0, -uphill.x};
        for (const float aside : {-0.5f, 0.0f, 0.5f})
            open.Block(place + along * (aside * apart), biome.land.cliffSpacing * wide * 0.5f);
    }
}

void CliffGenerator::Dress(const LandForm& land, Vector2 limits, const Biome& biome, Random& chance,
                           OpenGround& open) {
    constexpr float HeapsInAThousand = 0.4f, HeapRadius = 4, GroveWidth = 19, TooSteep = 0.55f, FreeWay = 5,
                    MostThousands = 42, RockRadius = 3, MostDrop = 2;
    if (outpost) {
        const Vector3 ahead = land.AheadOfCamp();
        const float turn = std::atan2(ahead.x, ahead.z) * ToDegrees;
        BlockBelow(*Set(*outpost, land.Camp(), {0, turn, 0}, Vector3::One), open);
    }
    SetLandmark(land, limits, biome, chance, open);
    // The largest maps are barer, since there is a limit to what can be drawn.
    const float thousands = std::min(limits.x * limits.y / 250, MostThousands);
    for (int heap = 0; heap < int(thousands * HeapsInAThousand); ++heap) {
        const Vector3 middle = AnywhereWithin(limits, chance);
        for (int rocks = chance.Int(2, 5); rocks > 0; --rocks) {
            std::optional<Vector3> foot = OnGeneratedGround(middle + chance.InSphere() * HeapRadius);
            if (!foot || land.FromWay(*foot) <= FreeWay + 1 || land.RiseAt(*foot).Length() >= TooSteep)
                continue;
            // At the brink of a terrace it would hang in the air.
            foot->y = std::min(foot->y, LowestAround(land, *foot, RockRadius) + MostDrop);
            SetRock(*foot, biome, chance, open);
        }
    }
    for (const Biome::Strewn& strewn : biome.strewn) {
        const float grove = chance.Float(0, 900);
        const bool isSolid = bool(strewn.prop->GetBelow<Collider>());
        for (int count = int(thousands * strewn.density); count > 0; --count) {
            Vector3 place = AnywhereWithin(limits, chance);
            // The first draw that lies in a grove, or the last.
            for (int draw = 0; draw < 3 && Noise(place.x / GroveWidth + grove, place.z / GroveWidth) < 0.55f;
                 ++draw)
                place = AnywhereWithin(limits, chance);
            const float turn = chance.Float(-180, 180), scale = chance.Float(strewn.scale.x, strewn.scale.y);
            const std::optional<Vector3> ground = OnGeneratedGround(place);
            const bool isInTheWay = (isSolid && (land.FromWay(place) < FreeWay || !land.IsLevel(place, 2))) ||
                                    (place - land.Camp()).Flat().Length() < LandForm::CampRadius;
            if (ground && !isInTheWay && land.RiseAt(place).Length() < TooSteep)
                BlockBelow(*Set(*strewn.prop, *ground - Vector3::Up * (0.08f * scale), {0, turn, 0},
                                Vector3::One * scale),
                           open);
        }
    }
}

void CliffGenerator::SetLandmark(const LandForm& land, Vector2 limits, const Biome& biome, Random& chance,
                                 OpenGround& open) {
    constexpr int Draws = 300;
    constexpr float Radius = 7, Longest = 10, Inside = 24, Sunk = 0.5f, MostSunk = 3;
    if (biome.land.landmarks.empty())
        return;
    // High, and near the middle: so it is seen from everywhere, and leaves the valleys free.
    Vector3 best;
    float most = -INFINITY;
    for (int draw = 0; draw < Draws; ++draw) {
        const Vector3 place = AnywhereWithin({limits.x - Inside, limits.y - Inside}, chance);
        const float worth = land.HeightAt(place) - place.Length() * 0.08f -
                            (land.IsLevel(place, Radius) ? 0 : 20) -
                            (land.FromWay(place) > 2 * Radius ? 0 : 30);
        if (worth > most) {
            most = worth;
            best = place;
        }
    }
    const Biome::Strewn& landmark = chance.Pick(biome.land.landmarks);
    const float turn = chance.Float(-180, 180), scale = chance.Float(landmark.scale.x, landmark.scale.y);
    best.y = std::max(LowestAround(land, best, Longest), land.HeightAt(best) - MostSunk) - Sunk;
    BlockBelow(*Set(*landmark.prop, best, {0, turn, 0}, Vector3::One * scale), open);
}

void CliffGenerator::SetRock(Vector3 foot, const Biome& biome, Random& chance, OpenGround& open) {
    constexpr float Sunk = 2.8f;
    const SceneObject& rock = chance.Float() > 0.3f ? *biome.rock : *biome.otherRock;
    const float pitch = chance.Float(-15, 15), turn = chance.Float(-180, 180), roll = chance.Float(-15, 15);
    const Vector3 scale = Vector3::One * chance.Float(0.5f, 1);
    BlockBelow(*Set(rock, foot - Vector3::Up * Sunk, {pitch, turn, roll}, scale), open);
}

Ref<SceneObject> CliffGenerator::Set(const SceneObject& prop, Vector3 place, Vector3 angles, Vector3 scale) {
    return Create(prop,
                  {object, place, Quaternion::Euler(angles), [&](SceneObject& made) {
                       const Vector3 own = made.transform.LocalScale();
                       made.transform.SetLocalScale({own.x * scale.x, own.y * scale.y, own.z * scale.z});
                   }});
}

void CliffGenerator::BlockBelow(const SceneObject& prop, OpenGround& open) {
    for (const Ref<Collider>& collider : prop.GetAllBelow<Collider>()) {
        // The box around what is turned is wider than the thing.
        const Bounds bounds = collider->WorldBounds();
        open.Block(bounds.Centre(), std::max(bounds.Size().x, bounds.Size().z) * 0.45f);
    }
}
