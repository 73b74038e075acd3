#pragma once

#include "engine/maths/Vector.h"

/// A square window on the noise, as wide as one half of a map. The next half goes on above it.
struct PerlinGenerator {
    /// Where the window begins, and how wide it is: there is about one hill a unit.
    Vector2 perlinOffset;
    float noiseScale = 1;
    float heightScale = 1;

    /// From 0 to `heightScale`, at these shares of the window's width.
    float SampleNoise(float across, float up) const;
};
