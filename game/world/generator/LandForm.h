#pragma once

#include <vector>

#include "engine/data/Image.h"
#include "engine/maths/Random.h"
#include "game/world/generator/PerlinGenerator.h"
#include "game/world/map/MapPresentation.h"

class TerrainGenerator;

/// The lie of a generated land: valleys that wind between terraces, and a rim around them that nobody climbs.
/// It only counts, so it is the same on all peers.
class LandForm {
public:
    using Style = MapPresentation::Biome::Land;

    /// The hills lie below all that the dice add.
    LandForm(Vector2 limits, const Style& style, const PerlinGenerator& hills, Random& chance);

    /// Metres between two points of the ground, and above the lowest that it may have.
    static constexpr float Cell = 2, Highest = 48;
    /// Level ground for the players' base, so wide around its middle.
    static constexpr float CampRadius = 18;

    /// Its middle, at one end of the land.
    Vector3 Camp() const;
    /// From there one looks this way, down an open valley and to the rest of the land.
    Vector3 AheadOfCamp() const { return Vector3{ahead.x, 0, ahead.y}; }
    /// The top of a low hill beside that line, so wide that a monument stands on it, and open on all sides.
    Vector3 Rise() const;
    static constexpr float RiseRadius = 9;

    float HeightAt(Vector3 place) const;
    /// Metres up for each metre to the east and to the north, as walkers feel it.
    Vector2 RiseAt(Vector3 place) const;
    /// Metres to the middle of the nearest valley, where the ways lie, or to the camp.
    float FromWay(Vector3 place) const { return FromValley({place.x, place.z}).x; }
    /// Whether something so wide stands on it without a cut or a heap.
    bool IsLevel(Vector3 place, float radius) const;

    // What a half of the terrain takes, once it lies where it belongs.
    void Prepare(TerrainGenerator& half) const;
    Image Heights(const TerrainGenerator& half) const;
    Image Weights(const TerrainGenerator& half) const;

private:
    struct Valley {
        bool runsNorth;
        float middle, sway, seed;
    };

    float NoiseAt(Vector2 place, float width, int number) const;
    /// Metres to the middle of the nearest valley, and to its side; the latter is negative in it.
    Vector2 FromValley(Vector2 place) const;
    /// Metres to the camp, to what it looks down and to the rise; negative in them.
    float FromClearing(Vector2 place) const;
    /// Metres to the middle of the nearest way that is trodden, or to the yard of the camp.
    float FromRoad(Vector2 place) const;
    float MiddleOf(const Valley& valley, float along) const;
    /// Metres from the edge of the terraces of this storey; negative below them.
    float OnTerrace(Vector2 place, int storey) const;
    float HillsAt(Vector2 place) const;
    float Shape(Vector2 place) const;
    float GridAt(int column, int row) const;
    /// Takes off what is too narrow to stand on, which no rock would cover.
    void LevelSpikes();
    /// The lowest or highest point around each.
    template <class Choose>
    std::vector<float> Spread(Choose choose) const;

    Vector2 limits;
    Style style;
    PerlinGenerator hills;
    Vector2 offset;
    std::vector<Valley> valleys;
    Vector2 camp, ahead, rise;
    float campHeight = 0, riseHeight = 0;
    int columns, rows;
    std::vector<float> heights;
};
