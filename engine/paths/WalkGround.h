#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/paths/TileBake.h"

class Workers;

/// The surfaces within a box as they were when they were baked, cut into tiles, and where one can walk on
/// each tile as long as nothing blocks it.
struct WalkGround {
    struct Tile {
        std::vector<std::uint32_t> triangles;
        TileShape shape;
        bool isBaked = false;
    };

    WalkKind kind;
    WalkBox box;
    /// A bit for each layer whose things count here.
    std::uint32_t layers = 0;
    WalkTriangles triangles;
    std::map<TilePlace, Tile> tiles;
    /// Of the tiles, those that no file has spared.
    std::size_t bakedHere = 0;

    TileGround::Part PartOf(const Tile& tile) const { return {triangles, tile.triangles, box}; }

    /// Sorts the triangles into tiles, none of which is baked yet.
    void Cut();
    /// At most so many of the tiles that still need it; returns whether all are done.
    bool Bake(Workers& workers, std::size_t most = SIZE_MAX);

    /// The form in which the tiles' shapes are kept in files, each with a sum of its triangles.
    std::string Save() const;
    /// Spares the baking of those tiles whose triangles are still as they were. Throws when the bytes are of
    /// another version, or damaged in any way.
    void Recall(std::string_view bytes);
    /// The same with what was baked before.
    void TakeOver(const WalkGround& before);
};
