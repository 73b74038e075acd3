#pragma once

#include <array>
#include <span>
#include <string>
#include <vector>

#include "engine/paths/TileShape.h"
#include "engine/paths/WalkKind.h"
#include "engine/paths/WalkSource.h"

struct WalkBox {
    Vector3 low, high;

    bool Touches(const WalkBox& other) const {
        return low.x <= other.high.x && low.y <= other.high.y && low.z <= other.high.z &&
               high.x >= other.low.x && high.y >= other.low.y && high.z >= other.low.z;
    }
    bool Contains(Vector3 point) const { return Touches({point, point}); }
    bool operator==(const WalkBox&) const = default;
    /// Whether it can hold ground: not inside out, and not beyond all maps.
    bool IsSound() const;
};

/// An upright prism that nobody walks into.
struct Blocker {
    std::array<Vector3, 4> footprint;
    WalkBox box;
    int layer = 0;
    /// Only agents of this kind heed it; empty for all.
    std::string kind;

    bool operator==(const Blocker&) const = default;
};

/// How finely the ground is measured for a kind, and what follows from it.
struct TileGrid {
    explicit TileGrid(const WalkKind& kind);

    static constexpr int CellsAcross = 96;
    /// That one mesh holds. Numbers of polygons have 22 bits for these and the polygons of each.
    static constexpr int MostTiles = 1 << 13;
    int radius;  // of those who walk, in cells
    int border;  // cells around a tile that have a say in how it looks
    float cell, cellHeight;

    float TileSize() const { return cell * CellsAcross; }
    float Border() const { return cell * static_cast<float>(border); }
    TilePlace PlaceOf(Vector3 point) const;
    /// The tile and its border, at all heights.
    WalkBox ReachOf(TilePlace place) const;
};

/// What a tile is made from.
struct TileGround {
    /// Those triangles that touch the tile, by their numbers.
    struct Part {
        const WalkTriangles& triangles;
        std::span<const std::uint32_t> numbers;
        WalkBox box;
    };
    std::vector<Part> parts;
    std::vector<Blocker> blockers;
};

/// Finds where one can walk on a tile. The same ground gives the same tile, on any thread.
TileShape BakeTile(const WalkKind& kind, TilePlace place, const TileGround& ground);
