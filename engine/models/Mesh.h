#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Image.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

/// What a part of a mesh is painted with. Textures are numbers into the mesh's list; -1 is none.
/// Colours are amounts of light here, not brightness on a screen.
struct Paint {
    std::string name;
    Colour colour;
    Colour glow{0, 0, 0};
    float roughness = 1;
    float metal = 0;
    enum class Cover { Whole, Cutout, SeenThrough };
    Cover cover = Cover::Whole;
    bool bothSides = false;
    int colourTexture = -1;
    int surfaceTexture = -1;  // red: light that reaches crevices, green: roughness, blue: metal
    int normalTexture = -1;
    int glowTexture = -1;
    bool hasCrevices = false;
};

/// The bones that a place of a mesh follows, and how much: all shares together are 1. The numbers are those
/// of the model's `Rig`.
struct Hold {
    std::array<std::uint16_t, 4> bones{};
    std::array<float, 4> shares{1, 0, 0, 0};
};

/// Another form of a mesh, such as a closed hand. Only what differs is listed.
struct BlendShape {
    struct Change {
        std::uint32_t place = 0;  // into positions
        Vector3 position;         // both are added, times the weight of the shape
        Vector3 normal;
    };

    std::string name;
    std::vector<Change> changes;
};

/// Triangles with their paints. Each triangle's `Cross(second - first, third - first)` points out of the
/// body.
struct Mesh {
    struct Part {
        int paint = 0;
        std::uint32_t first = 0;  // into corners
        std::uint32_t count = 0;
    };
    /// Fewer triangles that stand for the whole mesh from afar; they have places of their own in its lists.
    struct Level {
        std::vector<std::uint32_t> corners;
        std::vector<Part> parts;
    };

    std::vector<Vector3> positions;
    std::vector<Vector3> normals;
    std::vector<Vector2> texturePlaces;  // (0, 0) is the texture's bottom left
    std::vector<Colour> colours;         // multiplies the paint's
    std::vector<Hold> holds;
    std::vector<std::uint32_t> corners;  // three a triangle
    std::vector<Part> parts;
    std::vector<Level> coarser;  // ever coarser
    std::vector<Paint> paints;
    std::vector<std::shared_ptr<const Image>> textures;
    std::vector<BlendShape> shapes;
};
