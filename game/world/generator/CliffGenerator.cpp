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

/// Metres up for each metre, from which on nothing is strewn.
constexpr float TooSteep = 0.55f;

Vector3 AnywhereWithin(Vector2 limits, Random& chance) {
    const float x = chance.Float(-limits.x, limits.x);
    return {x, 0, chance.Float(-limits.y, limits.y)};
}

float LowestAround(const LandForm& land, Vector3 place, float radius) {
    float lowest = land.HeightAt(place);
    for (int way = 0; way < 360; way += 30)
        for (const float far : {radius / 4, radius / 2, radius * 0.75f, radius})
            lowest = std::min(
                lowest, land.HeightAt(place + Quaternion::Euler(0, float(way), 0) * Vector3{0, 0, far}));
    return lowest;
}

/// The ground at a place with nothing solid on it, nor so near around that a plant would stick out of that.
std::optional<Vector3> BareGround(Vector3 place, float room) {
    const std::optional<Hit> hit = physics->Ray({place.x, 999, place.z}, -Vector3::Up, 1000,
                                                LayersNamed({"Default", "Ground"}), Triggers::Skip);
    if (!hit || !hit->object->Get<TerrainGenerator>())
        return std::nullopt;
    const std::vector<Ref<Collider>> touched =
        physics->InSphere(hit->point + Vector3::Up * room, room, LayersNamed({"Default"}), Triggers::Skip);
    return touched.empty() ? std::optional(hit->point) : std::nullopt;
}

/// A place in the upper half of a wall.
struct InWall {
    Vector3 place, uphill;
    /// Its heights, and the metres from the place to where it begins.
    float foot, top, toFoot;
};

/// Metres down the slope to where it begins. Ledges in it don't count.
float ToFoot(const LandForm& land, Vector3 place, Vector3 uphill) {
    constexpr float Step = 0.5f, Ledge = 1.5f, Farthest = 6, Slope = 0.5f;
    float far = 0;
    while (far < Farthest &&
           land.HeightAt(place - uphill * far) - land.HeightAt(place - uphill * (far + Ledge)) >
               Slope * Ledge)
        far += Step;
    return far;
}

/// The same for a rock that is so wide to each side. What juts out of the wall there would stand before it.
float ToFoot(const LandForm& land, const InWall& wall, float half) {
    constexpr float MostAhead = 1.8f;
    const Vector3 along{wall.uphill.z, 0, -wall.uphill.x};
    float farthest = wall.toFoot;
    for (const float aside : {-1.0f, -0.5f, 0.5f, 1.0f})
        farthest = std::max(farthest, ToFoot(land, wall.place + along * (aside * half), wall.uphill));
    return std::min(farthest, wall.toFoot + MostAhead);
}

std::optional<InWall> WallAt(const LandForm& land, Vector3 place, float leastHeight) {
    constexpr float Steep = 1, Reach = 4, Lowest = 0.45f, Highest = 0.8f;
    const Vector2 rise = land.RiseAt(place);
    const float steepness = rise.Length();
    if (steepness < Steep)
        return std::nullopt;
    const Vector3 uphill = Vector3{rise.x, 0, rise.y} / steepness;
    // The rim falls away behind its crest.
    const float foot = land.HeightAt(place - uphill * Reach),
                top = std::max(land.HeightAt(place + uphill * Reach),
                               land.HeightAt(place + uphill * (Reach / 2))),
                share = InverseBlend(foot, top, land.HeightAt(place));
    if (top - foot < leastHeight || share < Lowest || share > Highest)
        return std::nullopt;
    return InWall{place, uphill, foot, top, ToFoot(land, place, uphill)};
}

bool IsInGrove(Vector3 place, float grove) {
    constexpr float Width = 19;
    return Noise(place.x / Width + grove, place.z / Width) >= 0.55f;
}

/// From 0 to 1, by place. Most of it lies at the ends, so that groups are told apart.
float GroupAt(Vector3 place, float width, float seed) {
    return InverseBlend(0.42f, 0.62f, Noise(place.x / width + seed, place.z / width));
}

/// Rocks of one kind stand together, but for a few.
const SceneObject& KindAt(Vector3 place, const std::vector<Ref<SceneObject>>& kinds, float seed,
                          Random& chance) {
    constexpr float Width = 17, Apart = 70, Astray = 0.35f;
    const float share = Clamp01(GroupAt(place, Width, seed + Apart) + chance.Float(-Astray, Astray));
    return *kinds[std::size_t(std::lround(share * float(kinds.size() - 1)))];
}

/// Where something large meets the ground: one walks through an arch.
void AddFeet(const Collider& collider, const Bounds& bounds, std::vector<CliffGenerator::Circle>& feet) {
    constexpr float Step = 2, HeadHeight = 2;
    const Vector3 middle = bounds.Centre(), half = bounds.Size() / 2;
    for (float x = middle.x - half.x; x <= middle.x + half.x; x += Step)
        for (float z = middle.z - half.z; z <= middle.z + half.z; z += Step)
            if (const std::optional<Vector3> ground = OnGeneratedGround({x, 0, z}))
                for (const Ref<Collider>& met :
                     physics->InSphere(*ground + Vector3::Up * HeadHeight, Step, AllLayers))
                    if (&*met == &collider)
                        feet.push_back({*ground, Step / 2});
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
}

void CliffGenerator::Settle(const LandForm& land, const Biome::Land& style, OpenGround& open) {
    const Vector3 ahead = land.AheadOfCamp();
    const float turn = std::atan2(ahead.x, ahead.z) * ToDegrees;
    const auto build = [&](const Ref<SceneObject>& prop, Vector3 place) {
        if (prop)
            for (const Circle& part : BlockBelow(*Set(*prop, place, {0, turn, 0}, Vector3::One), open))
                buildings.push_back(part);
    };
    build(style.camp, land.Camp());
    build(style.monument, land.Rise());
}

void CliffGenerator::GenerateCliffs(const LandForm& land, Vector2 limits, const Biome::Land& style,
                                    Random& chance, OpenGround& open) {
    constexpr float DrawsPerMetre = 0.7f, FillsPerMetre = 3, Close = 0.72f;
    /// From the middle of the largest rock to its front, and how far that stands before the slope.
    constexpr float Front = 2.2f, Before = 1.8f, Room = 3.3f;
    // At the rim, mighty rocks stand in groups above a low wall, or they would be one even fence.
    constexpr float RimWidth = 13, OuterSide = 6, MassifWidth = 23, Mightiest = 1.2f, Towers = 0.7f,
                    Slimmest = 0.55f;
    // Those behind the camp are seen from nearby, where mighty ones would be bare.
    constexpr float Near = 28, Far = 55;
    struct Rock {
        Vector3 place;
        float wide;
    };
    std::vector<Rock> taken;
    const float groups = Random(chance).Float(0, 900), area = 4 * limits.x * limits.y;
    const int fills = int(area * FillsPerMetre);
    for (int draws = int(area * DrawsPerMetre) + fills; draws > 0; --draws) {
        const Vector3 place = AnywhereWithin(limits, chance);
        const float fromEdge = std::min(limits.x - std::abs(place.x), limits.y - std::abs(place.z));
        const bool isAtRim = fromEdge < RimWidth;
        // The last ones close what the others have left bare, which would stand out as cones of ground.
        const bool fillsGap = draws <= fills;
        // Gaps within the land are large, and found sooner.
        if (fillsGap && !isAtRim && draws % 3 != 0)
            continue;
        const std::optional<InWall> wall = WallAt(land, place, cliffMinHeigth);
        // Nobody sees the rim from behind.
        if (!wall || (fromEdge < OuterSide && Dot(wall->uphill, place) < 0))
            continue;
        const float far = InverseBlend(Near, Far, (place - land.Camp()).Flat().Length());
        const float massif = isAtRim ? Mightiest * far * GroupAt(place, MassifWidth, groups) : 0;
        const float spacing = style.cliffSpacing * (fillsGap && isAtRim ? Close : 1);
        float room = INFINITY;
        for (const Rock& other : taken)
            room = std::min(room, (other.place - place).Length() / spacing * 2 - other.wide);
        float wide = chance.Float(minScale, maxScale) * (1 + massif);
        if (fillsGap)
            wide = std::min(wide, room);
        // Within the land, only large gaps are worth another rock.
        if (fillsGap && !isAtRim && wide < minScale)
            continue;
        // The slope would cover the foot of one that stands farther back, and leave the rest hanging in it.
        const auto middle = [&] {
            const float toFoot = ToFoot(land, *wall, style.cliffSpacing * wide / 2);
            return place + wall->uphill * (Front * wide - Before - toFoot);
        };
        // Beside what people have built, only slim ones have room.
        while (wide >= Slimmest && IsBuiltUp(middle(), Room * wide))
            wide *= 0.8f;
        if (wide < Slimmest || wide > room)
            continue;
        taken.push_back({place, wide});
        const SceneObject& kind = KindAt(place, style.cliffs, groups, chance);
        const Vector3 at = middle(), along{wall->uphill.z, 0, -wall->uphill.x};
        const float tall = (wall->top - wall->foot) * (chance.Float(0.85f, 1.25f) + massif * Towers);
        const float turn = std::atan2(-wall->uphill.x, -wall->uphill.z) * ToDegrees + chance.Float(-16, 16);
        SetCliff(kind, {at.x, wall->foot, at.z}, turn, wide, tall, style.cliffRockHeight, land);
        // The wall is steep, and only half of each rock's depth stands out of it.
        const float half = style.cliffSpacing * wide * 0.5f;
        for (const float aside : {-1.0f, 0.0f, 1.0f})
            open.Block(place + along * (aside * half), half);
        if (isAtRim)
            SetFallen(kind,
                      place - wall->uphill * (wall->toFoot + Before) + along * chance.Float(-half, half),
                      land, chance, open);
    }
}

void CliffGenerator::SetCliff(const SceneObject& kind, Vector3 foot, float turn, float wide, float tall,
                              float ownHeight, const LandForm& land) {
    constexpr float FootCorner = 5.9f, Sunk = 0.6f, MostStretched = 3;
    // Where the slope goes on below, its front would hang in the air.
    const float root = std::min(foot.y, LowestAround(land, foot, FootCorner * wide));
    const float high = std::min((foot.y - root + tall + 2 * Sunk) / ownHeight, MostStretched * wide);
    Set(kind, {foot.x, root - Sunk, foot.z}, {0, turn, 0}, {wide, high, wide});
}

void CliffGenerator::SetFallen(const SceneObject& kind, Vector3 place, const LandForm& land, Random& chance,
                               OpenGround& open) {
    constexpr float Radius = 1.5f, Sunk = 0.35f, Leans = 40;
    const float scale = chance.Float(0.14f, 0.32f);
    const Vector3 angles{chance.Float(-Leans, Leans), chance.Float(-180, 180), chance.Float(-Leans, Leans)};
    if (IsBuiltUp(place, Radius))
        return;
    place.y = LowestAround(land, place, Radius) - Sunk;
    BlockBelow(*Set(kind, place, angles, Vector3::One * scale), open);
}

void CliffGenerator::SetHorizon(Vector2 limits, const Biome::Land& style, Random chance) {
    // They gather on some sides, and leave the others to the sky.
    constexpr int Groups = 4;
    constexpr float Spread = 24, Nearest = 44, Farthest = 80;
    const float first = chance.Float(-180, 180);
    int number = 0;
    for (const Biome::Strewn& kind : style.horizon)
        for (int count = int(kind.density); count > 0; --count, ++number) {
            const float side = first + 360.0f / Groups * float(number % Groups),
                        scale = chance.Float(kind.scale.x, kind.scale.y);
            const Vector3 way =
                Quaternion::Euler(0, side + chance.Float(-Spread, Spread), 0) * Vector3{0, 0, 1};
            const float edge = std::min(limits.x / std::max(std::abs(way.x), 0.01f),
                                        limits.y / std::max(std::abs(way.z), 0.01f));
            const float away = edge + scale * chance.Float(Nearest, Farthest);
            Set(*kind.prop, way * away, {0, chance.Float(-180, 180), 0}, Vector3::One * scale);
        }
}

void CliffGenerator::Dress(const LandForm& land, Vector2 limits, const Biome& biome, const Biome::Land& style,
                           Random& chance, OpenGround& open) {
    constexpr float HeapsInAThousand = 0.4f, HeapRadius = 4, FreeWay = 6, MostThousands = 42, RockRadius = 3,
                    MostDrop = 2;
    SetLandmark(land, limits, style, chance, open);
    // The largest maps are barer, since there is a limit to what can be drawn.
    const float thousands = std::min(limits.x * limits.y / 250, MostThousands);
    for (int heap = 0; heap < int(thousands * HeapsInAThousand); ++heap) {
        const Vector3 middle = AnywhereWithin(limits, chance);
        for (int rocks = chance.Int(2, 5); rocks > 0; --rocks) {
            std::optional<Vector3> foot = OnGeneratedGround(middle + chance.InSphere() * HeapRadius);
            if (!foot || land.FromWay(*foot) <= FreeWay || land.RiseAt(*foot).Length() >= TooSteep ||
                IsBuiltUp(*foot, RockRadius))
                continue;
            // At the brink of a terrace it would hang in the air.
            foot->y = std::min(foot->y, LowestAround(land, *foot, RockRadius) + MostDrop);
            SetRock(*foot, biome, chance, open);
        }
    }
    // What is solid grows in the same groves, or hives would find no glade between them.
    const float woods = chance.Float(0, 900);
    const auto isSolid = [](const Biome::Strewn& strewn) { return bool(strewn.prop->GetBelow<Collider>()); };
    std::vector<Biome::Strewn> kinds = biome.strewn;
    kinds.insert(kinds.end(), style.strewn.begin(), style.strewn.end());
    // It comes first, or it would be set over small plants.
    std::ranges::stable_partition(kinds, isSolid);
    for (const Biome::Strewn& strewn : kinds) {
        const float grove = isSolid(strewn) ? woods : chance.Float(0, 900);
        for (int count = int(thousands * strewn.density); count > 0; --count) {
            Vector3 place = AnywhereWithin(limits, chance);
            for (int draw = 0; draw < 3 && !IsInGrove(place, grove); ++draw)
                place = AnywhereWithin(limits, chance);
            if (!isSolid(strewn) || IsInGrove(place, grove))
                Plant(strewn, isSolid(strewn), place, land, chance, open);
        }
    }
}

void CliffGenerator::Plant(const Biome::Strewn& strewn, bool isSolid, Vector3 place, const LandForm& land,
                           Random& chance, OpenGround& open) {
    constexpr float FreeWay = 5, Yard = 16, Spread = 0.3f;
    const float largest = chance.Float(strewn.scale.x, strewn.scale.y);
    for (int mate = chance.Int(0, strewn.company + 1); mate >= 0; --mate) {
        const float turn = chance.Float(-180, 180);
        const float scale = largest * (mate > 0 ? chance.Float(0.45f, 0.8f) : 1);
        const float away = mate > 0 ? chance.Float(0.8f, 2.6f) * std::sqrt(largest) : 0;
        const Vector3 at = place + Quaternion::Euler(0, turn, 0) * Vector3{0, 0, away};
        const bool isInTheWay =
            (isSolid && (land.FromWay(at) < FreeWay || !land.IsLevel(at, 2 * std::max(scale, 1.0f)))) ||
            IsBuiltUp(at, scale) ||
            (at - land.Camp()).Flat().Length() < (isSolid ? LandForm::CampRadius : Yard);
        if (isInTheWay || land.RiseAt(at).Length() >= TooSteep)
            continue;
        if (const std::optional<Vector3> ground = BareGround(at, Spread * scale))
            BlockBelow(*Set(*strewn.prop, *ground - Vector3::Up * (0.08f * scale), {0, turn, 0},
                            Vector3::One * scale),
                       open);
    }
}

void CliffGenerator::SetLandmark(const LandForm& land, Vector2 limits, const Biome::Land& style,
                                 Random& chance, OpenGround& open) {
    constexpr int Draws = 300;
    constexpr float Radius = 7, Longest = 10, Inside = 24, Sunk = 0.5f, MostSunk = 3;
    if (style.landmarks.empty())
        return;
    // High, and near the middle: so it is seen from everywhere, and leaves the valleys free.
    Vector3 best;
    float most = -INFINITY;
    for (int draw = 0; draw < Draws; ++draw) {
        const Vector3 place = AnywhereWithin({limits.x - Inside, limits.y - Inside}, chance);
        const float height = land.HeightAt(place),
                    hangs = height - MostSunk - LowestAround(land, place, Longest);
        const float worth = height - place.Length() * 0.08f - std::max(hangs, 0.0f) * 8 -
                            (land.IsLevel(place, Radius) ? 0 : 20) -
                            (land.FromWay(place) > 2 * Radius ? 0 : 30);
        if (worth > most) {
            most = worth;
            best = place;
        }
    }
    const Biome::Strewn& landmark = chance.Pick(style.landmarks);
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

std::vector<CliffGenerator::Circle> CliffGenerator::BlockBelow(const SceneObject& prop, OpenGround& open) {
    constexpr float Large = 12;
    std::vector<Circle> blocked;
    for (const Ref<Collider>& collider : prop.GetAllBelow<Collider>()) {
        // The box around what is turned is wider than the thing.
        const Bounds bounds = collider->WorldBounds();
        const float width = std::max(bounds.Size().x, bounds.Size().z);
        if (width < Large)
            blocked.push_back({bounds.Centre(), width * 0.45f});
        else
            AddFeet(*collider, bounds, blocked);
    }
    for (const Circle& part : blocked)
        open.Block(part.middle, part.radius);
    return blocked;
}

bool CliffGenerator::IsBuiltUp(Vector3 place, float radius) const {
    return std::ranges::any_of(buildings, [&](const Circle& building) {
        return (building.middle - place).Flat().Length() < building.radius + radius;
    });
}
