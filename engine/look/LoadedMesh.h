#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/look/Budget.h"
#include "engine/look/CardMesh.h"
#include "engine/look/Owned.h"
#include "engine/look/Textures.h"
#include "engine/scenery/Material.h"

/// A mesh in the memory of the graphics card, shared by all things that show it.
class LoadedMesh {
public:
    /// The mesh, and what was made of it for the card.
    LoadedMesh(filament::Engine& engine, Budget& budget, Textures& textures, const Mesh& mesh, CardMesh card);

    /// All triangles of one paint.
    struct Part {
        std::string name;
        Material material;
    };
    std::vector<Part> parts;

    using Range = CardMesh::Range;
    /// For each level of detail, the range of each part; they follow each other.
    std::vector<std::vector<Range>> levels;
    /// Of its only level and part, if it is land in a plain picture: pieces that can be out of sight.
    using Tile = CardMesh::Tile;
    std::vector<Tile> tiles;
    Owned<filament::VertexBuffer> points;
    Owned<filament::IndexBuffer> triangles;
    /// In the card's space, with room for all blend shapes.
    filament::Box box;

    /// A bone of the rig that holds any of it, and a ball around that in our space.
    using Bone = CardMesh::Bone;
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
    Part PartOf(const Mesh& mesh, int paint, Textures& textures);
    Owned<filament::VertexBuffer> MakePoints(std::size_t count) const;

    filament::Engine& engine;
    Budget::Share share;
    std::vector<int> paints;  // of the parts, as the mesh numbers them
    std::map<std::pair<int, Textures::Holds>, std::pair<TextureAsset, LoadedTexture>> maps;
    std::vector<Corner> unshaped;
};
