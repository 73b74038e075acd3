#pragma once

#include "engine/data/Image.h"
#include "engine/maths/Vector.h"

/// Pictures of heights and of weights for one half of a map, from a square window on the noise.
struct PerlinGenerator {
    int perlinTextureSizeX = 128, perlinTextureSizeY = 128;
    /// Where the window begins, and how wide it is: there is about one hill a unit.
    Vector2 perlinOffset;
    float noiseScale = 1;
    float heightScale = 1;

    /// From 0 to `heightScale`.
    float SampleNoise(int x, int y) const;
    Image GenerateNoise() const;
    Image GenerateSplat() const;
};
