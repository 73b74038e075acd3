#pragma once

#include <cstdint>
#include <vector>

#include "engine/maths/Vector.h"

/// A shape as pixels: 0 outside, 255 inside, rows from the bottom up.
struct Coverage {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;
    /// The place of its bottom left corner, seen from the shape's own origin.
    int left = 0, bottom = 0;

    std::uint8_t At(int x, int y) const { return pixels[static_cast<std::size_t>(y * width + x)]; }
};
