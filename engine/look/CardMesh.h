#pragma once

#include <filament/Box.h>

#include <span>
#include <vector>

#include "engine/look/Corner.h"

/// A level of detail, with one part at least.
struct MeshLevel {
    /// Throws when its triangles are incomplete.
    MeshLevel(std::span<const std::uint32_t> corners, const std::vector<Mesh::Part>& given);

    /// The finest first.
    static std::vector<MeshLevel> AllOf(const Mesh& mesh);
    std::vector<std::uint32_t> CornersOf(int paint) const;

    std::span<const std::uint32_t> corners;
    std::vector<Mesh::Part> parts;
};

/// A mesh as the graphics card takes it. To make this is most of the work of loading one, and can be done
/// beside the game.
class CardMesh {
public:
    /// It must have triangles; throws when they do not fit its positions.
    CardMesh(const Mesh& mesh, bool isPlain);

    struct Range {
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };
    struct Tile {
        Range range;
        filament::Box box;
    };
    struct Bone {
        int number = 0;
        Vector3 centre;
        float radius = 0;
    };
    /// As `LoadedMesh` has them.
    std::vector<std::vector<Range>> levels;
    std::vector<Tile> tiles;
    filament::Box box;
    std::vector<Bone> bones;
    /// Of the parts, as the mesh numbers them.
    std::vector<int> paints;
    std::vector<Corner> corners;
    /// By their corners.
    std::vector<std::uint32_t> triangles;

private:
    void SortTriangles(const Mesh& mesh);
    void AddTiles(const Mesh& mesh);
    void Measure(const Mesh& mesh, std::span<const int> usedBones);
};
