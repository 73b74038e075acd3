#pragma once

#include <array>

#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

/// As the materials of effects read it, in the card's space.
struct PatchCorner {
    Vector3 position;
    Vector2 place;  // in the picture
    Colour colour;
    float sheet = 0;
    float glow = 0;
    float covers = 1;
    /// Of what floats: its height above the soft floor, 1 being clear of it. Of a decal: its roughness.
    float extra = 1;
};

/// Four corners, around it from the picture's bottom left. All effects but stars are made of these.
using Patch = std::array<PatchCorner, 4>;
