/*
 * Computes the shape of a generated land from noise, a style and some drawn numbers. The
 * constructor draws the valleys, the camp and the rise, fills a grid of heights through Shape and
 * takes off its spikes. Questions about height and slope then read between the points of that
 * grid, while distances to valleys, roads and terraces are worked out anew from the drawn places.
 * Heights and Weights turn both into pictures for a half of the terrain, and need the sizes that
 * Prepare sets.
 */
#include "game/world/generator/LandForm.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Noise.h"
#include "engine/maths/Numbers.h"
#include "engine/paths/Paths.h"
#include "game/world/terrain/TerrainGenerator.h"

// Some processors can multiply and add in one step, which rounds differently.
#pragma STDC FP_CONTRACT OFF

namespace {

/// A soft step from 0 to 1.
float SoftStep(float low, float high, float value) {
    const float share = InverseBlend(low, high, value);
    // Its slope is zero at both ends, so no crease shows where a step begins or stops: a share of
    // 0.25 gives about 0.16, and 0.5 stays 0.5.
    return share * share * (3 - 2 * share);
}

float FromLine(Vector2 place, Vector2 from, Vector2 to) {
    const Vector2 way = to - from, off = place - from;
    // How far along the way the nearest point lies, as a share. The clamp below makes it the
    // distance to the stretch and not to the endless line. The two ends must differ, since their
    // distance squared divides.
    const float share = (off.x * way.x + off.y * way.y) / (way.x * way.x + way.y * way.y);
    return (off - way * std::clamp(share, 0.0f, 1.0f)).Length();
}

}  // namespace

// Draws run in a fixed order, and braces keep the two of the offset left before right, so equal
// seeds give equal lands. With limits.x at 50 there are 51 columns, one on either edge.
LandForm::LandForm(Vector2 limits, const Style& style, const PerlinGenerator& hills, Random& chance)
    : limits(limits),
      style(style),
      hills(hills),
      offset{chance.Float(0, 900), chance.Float(0, 900)},
      columns(int(2 * limits.x / Cell) + 1),
      rows(int(2 * limits.y / Cell) + 1) {
    constexpr float Apart = 85;
    // A half of 100 gives two valleys with middles at -50 and 50. Each sways up to 40, so it stays
    // within its own strip of 50 to either side.
    for (const bool runsNorth : {true, false}) {
        const float half = runsNorth ? limits.x : limits.y;
        const int count = std::max(1, int(std::lround(2 * half / Apart)));
        for (int i = 0; i < count; ++i)
            valleys.push_back({runsNorth, half * ((2 * float(i) + 1) / float(count) - 1),
                               half / float(count) * 0.8f, chance.Float(0, 900)});
    }
    constexpr float FromEnd = 32, FromSide = 38;
    const float end = chance.Float() < 0.5f ? -1.0f : 1.0f;
    camp = {chance.Float(-1, 1) * (limits.x - FromSide), end * (limits.y - FromEnd)};
    // Looks at the point on the middle line that lies halfway between the camp's x and zero: from
    // a camp at (40, 68) towards (20, 0).
    ahead = -Vector2{camp.x * 0.5f, camp.y} / Vector2{camp.x * 0.5f, camp.y}.Length();
    // Has to be known before the grid is filled, because Shape blends the camp to this height; the
    // same goes for riseHeight.
    campHeight = HillsAt(camp);
    // Not before the middle, where the first nest is seen.
    constexpr float Away = 66, Aside = 15, RiseHeight = 2.6f, RiseFromSide = 26;
    const float side = chance.Float() < 0.5f ? -Aside : Aside;
    rise = camp + ahead * Away + Vector2{ahead.y, -ahead.x} * side;
    rise.x = std::clamp(rise.x, RiseFromSide - limits.x, limits.x - RiseFromSide);
    riseHeight = HillsAt(rise) + RiseHeight;
    // Row by row, as GridAt counts its index.
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            heights.push_back(Shape({float(column) * Cell - limits.x, float(row) * Cell - limits.y}));
    LevelSpikes();
}

template <class Choose>
std::vector<float> LandForm::Spread(Choose choose) const {
    // A circle of two cells takes in 13 points. The results go to a new list, so a point that has
    // changed can't spread on to its neighbours.
    constexpr int Reach = 2;
    std::vector<float> spread;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            float chosen = GridAt(column, row);
            for (int north = -Reach; north <= Reach; ++north)
                for (int east = -Reach; east <= Reach; ++east)
                    if (north * north + east * east <= Reach * Reach)
                        chosen = choose(chosen, GridAt(column + east, row + north));
            spread.push_back(chosen);
        }
    return spread;
}

void LandForm::LevelSpikes() {
    // The rim is narrow, and has to stay.
    constexpr int Rim = 7;
    // Lowest first, then highest: a single point of 9 on ground of 5 falls to 5 and stays there,
    // while a broad top shrinks and grows back. The other way round would fill narrow hollows
    // instead. The copy gives the outer seven points on each side their old height again.
    const std::vector<float> shaped = heights;
    heights = Spread([](float one, float other) { return std::min(one, other); });
    heights = Spread([](float one, float other) { return std::max(one, other); });
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            if (std::min({row, column, rows - 1 - row, columns - 1 - column}) < Rim)
                heights[std::size_t(row * columns + column)] = shaped[std::size_t(row * columns + column)];
}

// The number moves the window, so each use has a pattern of its own. Taken are 0, 1, one for each
// storey from 2 on, and 8 to 13.
float LandForm::NoiseAt(Vector2 place, float width, int number) const {
    return Noise(place.x / width + offset.x + 37.3f * float(number),
                 place.y / width + offset.y - 21.7f * float(number));
}

Vector2 LandForm::FromValley(Vector2 place) const {
    constexpr float Narrows = 34, Narrowest = 6;
    // Both parts are minimised apart, so they may come from different valleys. At 4 metres from
    // the middle of a valley that is 10 to either side, they are 4 and -6.
    Vector2 nearest{INFINITY, INFINITY};
    for (const Valley& valley : valleys) {
        const float along = valley.runsNorth ? place.y : place.x;
        const float across = valley.runsNorth ? place.x : place.y;
        const float middle = MiddleOf(valley, along);
        const float half = Narrowest + style.valleyWidth * Noise(along / Narrows, valley.seed + 50.5f);
        const float far = std::abs(across - middle);
        nearest = {std::min(nearest.x, far), std::min(nearest.y, far - half)};
    }
    const float clearing = FromClearing(place);
    return {std::min(nearest.x, std::max(clearing, 0.0f)), std::min(nearest.y, clearing)};
}

float LandForm::MiddleOf(const Valley& valley, float along) const {
    constexpr float Bend = 75;
    return valley.middle + (Noise(along / Bend, valley.seed) - 0.5f) * 2 * valley.sway;
}

float LandForm::FromRoad(Vector2 place) const {
    constexpr float Yard = 11;
    // Only the yard can make this negative. Valleys are measured straight across their run, which
    // is a little more than the true distance where they bend.
    float nearest = std::min((place - camp).Length() - Yard, FromLine(place, camp, rise));
    for (const Valley& valley : valleys)
        nearest = std::min(nearest, std::abs(valley.runsNorth ? place.x - MiddleOf(valley, place.y)
                                                              : place.y - MiddleOf(valley, place.x)));
    return nearest;
}

float LandForm::FromClearing(Vector2 place) const {
    // The rocks of a wall reach some metres out of it.
    constexpr float Sight = 55, FarWidth = 8, RocksReach = 4, AroundRise = 9;
    const Vector2 from = place - camp;
    // The open strip narrows from 18 metres to either side at the camp to 8 at its far end, so it
    // has 13 halfway along.
    const float along = std::clamp(from.x * ahead.x + from.y * ahead.y, 0.0f, Sight);
    return std::min({(from - ahead * along).Length() - Blend(CampRadius, FarWidth, along / Sight),
                     from.Length() - CampRadius - RocksReach,
                     (place - rise).Length() - RiseRadius - AroundRise});
}

float LandForm::OnTerrace(Vector2 place, int storey) const {
    constexpr float Wide = 42, Lowest = 0.42f, Step = 0.09f, LeastRise = 0.006f, SetBack = 5;
    const float here = NoiseAt(place, Wide, 0);
    const float east = NoiseAt(place + Vector2{1, 0}, Wide, 0) - here,
                north = NoiseAt(place + Vector2{0, 1}, Wide, 0) - here;
    // Dividing the noise by its slope turns it into rough metres: 0.08 above the edge at 0.02 a
    // metre is 4 metres in. The least slope keeps flat noise from dividing by zero.
    const float rise = std::max(Vector2{east, north}.Length(), LeastRise);
    return std::min((here - Lowest - Step * float(storey)) / rise,
                    FromValley(place).y - SetBack * float(storey));
}

float LandForm::HillsAt(Vector2 place) const {
    constexpr float HillHeight = 13, Ground = 1;
    // Both shares divide by the width along x, so that hills keep their proportions on a land that
    // is longer than wide.
    const float across = (limits.x - place.x) / (2 * limits.x), up = (limits.y - place.y) / (2 * limits.x);
    return Ground + hills.SampleNoise(across, up) * HillHeight + NoiseAt(place, 9, 1) * 0.9f;
}

float LandForm::Shape(Vector2 place) const {
    constexpr float Ramp = 2.7f, RimWidth = 6, RimHeight = 9, OuterRim = 15;
    float height = HillsAt(place);
    for (int storey = 0; storey < style.terraces; ++storey) {
        // Chooses between a steep cliff and a ramp one can walk: a terrace of 4 metres gets a ramp
        // 10.8 metres wide.
        const float share = SoftStep(0.53f, 0.6f, NoiseAt(place, 23, 2 + storey));
        const float width = Blend(style.cliffWidth, style.terraceHeight * Ramp, share);
        height += style.terraceHeight * SoftStep(0, width, OnTerrace(place, storey));
    }
    // The camp and the rise are levelled after the terraces and before the rim. Their blends end
    // at 22 and 17 metres, within the ground that FromClearing keeps free of terraces.
    height = Blend(campHeight, height, SoftStep(CampRadius - 3, CampRadius + 4, (place - camp).Length()));
    height = Blend(riseHeight, height, SoftStep(RiseRadius - 1, RiseRadius + 8, (place - rise).Length()));
    const float fromEdge = std::min(limits.x - std::abs(place.x), limits.y - std::abs(place.y));
    // Positive inside the rim, whose width wavers between 3.6 and 9.6 metres.
    const float rim = RimWidth * (0.6f + NoiseAt(place, 15, 8)) - fromEdge;
    height += RimHeight * (0.7f + NoiseAt(place, 26, 9)) * SoftStep(-1.5f, 1.5f, rim);
    // The land outside falls away from an even line.
    return Blend(OuterRim, height, SoftStep(0, 3.5f, fromEdge));
}

Vector3 LandForm::Camp() const {
    const Vector3 middle{camp.x, 0, camp.y};
    return middle + Vector3::Up * HeightAt(middle);
}

Vector3 LandForm::Rise() const {
    const Vector3 middle{rise.x, 0, rise.y};
    return middle + Vector3::Up * HeightAt(middle);
}

float LandForm::GridAt(int column, int row) const {
    // Row and column are clamped apart, so Spread and HeightAt may ask beyond the edge and get the
    // nearest edge point, not one from the next row.
    return heights[std::size_t(std::clamp(row, 0, rows - 1) * columns + std::clamp(column, 0, columns - 1))];
}

float LandForm::HeightAt(Vector3 place) const {
    const float x = (place.x + limits.x) / Cell, z = (place.z + limits.y) / Cell;
    // Rounds down also below zero, which a plain cast wouldn't, so the shares stay between 0 and 1
    // outside the land too.
    const int column = int(std::floor(x)), row = int(std::floor(z));
    const float east = x - float(column), north = z - float(row);
    return Blend(Blend(GridAt(column, row), GridAt(column + 1, row), east),
                 Blend(GridAt(column, row + 1), GridAt(column + 1, row + 1), east), north);
}

Vector2 LandForm::RiseAt(Vector3 place) const {
    constexpr float Stride = 1;
    const Vector3 east{Stride, 0, 0}, north{0, 0, Stride};
    // Compares a metre to either side, so 1.6 metres between the two make a slope of 0.8.
    return Vector2{HeightAt(place + east) - HeightAt(place - east),
                   HeightAt(place + north) - HeightAt(place - north)} /
           (2 * Stride);
}

bool LandForm::IsLevel(Vector3 place, float radius) const {
    // What may differ grows with the radius: 0.9 metres for a radius of 2, and 2.3 for one of 9.
    constexpr float Uneven = 0.5f, Slope = 0.2f;
    const float middle = HeightAt(place);
    for (const Vector3 way :
         {Vector3::Right, -Vector3::Right, Vector3::Forward, -Vector3::Forward, Vector3{0.7f, 0, 0.7f},
          Vector3{-0.7f, 0, 0.7f}, Vector3{0.7f, 0, -0.7f}, Vector3{-0.7f, 0, -0.7f}})
        if (std::abs(HeightAt(place + way * radius) - middle) > Uneven + Slope * radius)
            return false;
    return true;
}

void LandForm::Prepare(TerrainGenerator& half) const {
    // Both sizes come from limits.x, as a half is square.
    half.xSize = half.zSize = int(2 * limits.x / Cell);
    half.amplitude = int(Highest / Cell);
    half.hasFineHeights = true;
}

Image LandForm::Heights(const TerrainGenerator& half) const {
    Image picture(half.xSize + 1, half.zSize + 1);
    for (int row = 0; row < picture.Height(); ++row)
        for (int column = 0; column < picture.Width(); ++column) {
            const float height =
                HeightAt(half.transform.PointToWorld(Vector3{float(column), 0, float(row)} * half.size));
            // Red holds the whole steps and green the rest: a height of 12 is step 16320, so 63
            // and 192. One byte alone would leave stairs of almost 0.2 metres.
            const int steps = std::clamp(int(height / Highest * 255 * 256), 0, 255 * 256);
            picture.At(column, row) = {std::uint8_t(steps / 256), std::uint8_t(steps % 256), 0};
        }
    return picture;
}

Image LandForm::Weights(const TerrainGenerator& half) const {
    constexpr int Across = 192;
    const float pixel = half.size * float(half.xSize) / Across;
    const Matrix& world = half.transform.World();
    Image picture(Across, Across);
    // Rows are shared among workers; each writes only its own pixels and otherwise just reads.
    Paths::instance->workers.Share(Across, [&](int row, int) {
        for (int column = 0; column < Across; ++column) {
            const Vector3 place = world.Point(Vector3{float(column) + 0.5f, 0, float(row) + 0.5f} * pixel);
            const Vector2 flat{place.x, place.z};
            const float uneven = (NoiseAt(flat, 6, 10) - 0.5f) * 5;
            const float steep = RiseAt(place).Length();
            float shares[4]{};
            // Each coat covers the ones before it and the sum stays 1: a quarter of layer 2 over a
            // full layer 0 leaves 0.75 and 0.25. So the order is a ranking, and the foot of the
            // cliffs lies over the roads.
            const auto coat = [&](int layer, float share) {
                for (float& other : shares)
                    other *= 1 - share;
                shares[layer] += share;
            };
            coat(0, 1);
            // On a terrace its layer needs less noise, from 0.35 instead of 0.55, and so covers
            // more.
            const float high = SoftStep(0, 4, OnTerrace(flat, 0) + uneven);
            coat(style.terraceLayer,
                 SoftStep(0.55f - 0.2f * high, 0.65f - 0.15f * high, NoiseAt(flat, 14, 11)));
            const float inValley = SoftStep(1, 4, uneven - FromValley(flat).y);
            coat(style.patchLayer,
                 inValley * SoftStep(0.58f, 0.64f, NoiseAt(flat, 18, 12) + uneven * 0.012f));
            // Half the width of a road, from 1.2 to 4.4 metres.
            const float half = 1.2f + 3.2f * NoiseAt(flat, 21, 13);
            coat(style.roadLayer, 1 - SoftStep(half - 0.8f, half + 0.8f, FromRoad(flat) + uneven * 0.35f));
            coat(style.footLayer, SoftStep(0.28f, 0.6f, steep + uneven * 0.04f));
            picture.At(column, row) = {std::uint8_t(shares[0] * 255), std::uint8_t(shares[1] * 255),
                                       std::uint8_t(shares[2] * 255), std::uint8_t(shares[3] * 255)};
        }
    });
    return picture;
}
