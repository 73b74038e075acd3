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
    };

    WalkKind kind;
    WalkBox box;
    /// A bit for each layer whose things count here.
    std::uint32_t layers = 0;
    WalkTriangles triangles;
    std::map<TilePlace, Tile> tiles;

    TileGround::Part PartOf(const Tile& tile) const { return {triangles, tile.triangles, box}; }

    static std::shared_ptr<const WalkGround> Bake(const WalkKind& kind, const WalkBox& box, std::uint32_t layers,
                                                  WalkTriangles triangles, Workers& workers);

    /// The form in which it is kept in files. Reading throws when the bytes are of another version, or
    /// damaged in any way.
    std::string Save() const;
    static std::shared_ptr<const WalkGround> Read(std::string_view bytes);
};
