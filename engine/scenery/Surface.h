#pragma once

#include "engine/maths/Colour.h"

/// Simple bodies, one metre long, wide and high around their middle; a plane has no
/// height, faces up and throws no shadow.
enum class Solid { Box, Sphere, Cylinder, Plane };

/// What a plain thing is made of.
struct Surface {
    Colour colour{0.8f, 0.8f, 0.8f};
    float metal = 0;
    float roughness = 0.6f;
    float glow = 0;  // how strongly it shines in its own colour

    bool operator==(const Surface&) const = default;
};
