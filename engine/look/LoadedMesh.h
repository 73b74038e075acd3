#pragma once

#include <filament/Box.h>

#include <span>
#include <string>
#include <vector>

#include "engine/look/Budget.h"
#include "engine/look/Corner.h"
#include "engine/look/Owned.h"
#include "engine/look/Textures.h"
#include "engine/scenery/Material.h"

/// A mesh in the memory of the graphics card, shared by all things that show it.
class LoadedMesh {
public:
    /// It must have triangles; throws when they do not fit its positions.
    LoadedMesh(filament::Engine& engine, Budget& budget, Textures& textures, const Mesh& mesh,
               bool isPlain = false);

    /// All triangles of one paint.
    struct Part {
        std::string name;
        Material material;
    };
    std::vector<Part> parts;

    struct Range {
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };
    /// For each level of detail, the range of each part; they follow each other.
    std::vector<std::vector<Range>> levels;
    /// Of its only level and part, if it is land in a plain picture: pieces that can be out of sight.
    struct Tile {
        Range range;
        filament::Box box;
    };
    std::vector<Tile> tiles;
    Owned<filament::VertexBuffer> points;
    Owned<filament::IndexBuffer> triangles;
    /// In the card's space, with room for all blend shapes.
    filament::Box box;

    /// A bone of the rig that holds any of it, and a ball around that in our space.
    struct Bone {
        int number = 0;
        Vector3 centre;
        float radius = 0;
    };
    std::vector<Bone> bones;
    std::vector<BlendShape> shapes;

    /// Points of their own for a thing with a weight for each shape; made when they are still null.
    void Shape(std::span<const float> weights, Owned<filament::VertexBuffer>& own) const;

    /// The coarsest level, to be joined with others, with a part for each of `parts`. Null unless it was
    /// kept.
    std::unique_ptr<const Mesh> coarsest;
    /// Keeps it, unless it is too large to be worth that.
    void KeepCoarsest(const Mesh& mesh);

private:
    std::vector<std::uint32_t> SortTriangles(const Mesh& mesh);
    void AddTiles(std::vector<std::uint32_t>& numbers, const Mesh& mesh);
    Part PartOf(const Mesh& mesh, int paint, Textures& textures);
    void Measure(std::span<const Corner> corners, std::span<const int> usedBones);
    Owned<filament::VertexBuffer> MakePoints(std::size_t count) const;

    filament::Engine& engine;
    Budget::Share share;
    std::vector<int> paints;  // of the parts, as the mesh numbers them
    std::map<std::pair<int, Textures::Holds>, std::pair<TextureAsset, LoadedTexture>> maps;
    std::vector<Corner> unshaped;
};
