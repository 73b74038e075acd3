#pragma once

#include <cstdint>

#include "engine/maths/Vector.h"

/// One of many, in the space that their settings name.
struct Particle {
    Vector3 position;
    Vector3 velocity;
    float age = 0;
    float lifetime = 1;
    float size = 1;
    // In degrees, at its birth and a second.
    float roll = 0;
    float spin = 0;
    /// The height in the world at which the source stood.
    float floor = 0;
    /// A bit for each watched collider that it is in.
    std::uint32_t inside = 0;
};
