#include "engine/maths/Noise.h"

#include <cmath>
#include <cstdint>

#include "engine/maths/Numbers.h"

// Some processors can multiply and add in one step, which rounds differently.
#pragma STDC FP_CONTRACT OFF

namespace {

/// The slope that belongs to a corner of the grid, followed for some way.
float Slope(std::uint32_t column, std::uint32_t row, float x, float y) {
    std::uint32_t mixed = column * 0x9E3779B1u ^ row * 0x85EBCA77u;
    mixed = (mixed ^ (mixed >> 15)) * 0x2C1B3C6Du;
    mixed = (mixed ^ (mixed >> 12)) * 0x297A2D39u;
    constexpr float slant = 0.70710678f;
    constexpr float directions[8][2] = {{1, 0},  {slant, slant},   {0, 1},  {-slant, slant},
                                        {-1, 0}, {-slant, -slant}, {0, -1}, {slant, -slant}};
    const auto& direction = directions[mixed >> 29];
    return direction[0] * x + direction[1] * y;
}

float Faded(float t) {
    return t * t * t * (t * (t * 6 - 15) + 10);
}

}  // namespace

float Noise(float x, float y) {
    if (!std::isfinite(x) || !std::isfinite(y))
        return 0.5f;
    const float left = std::floor(x), bottom = std::floor(y);
    const auto column = static_cast<std::uint32_t>(Truncate(left));
    const auto row = static_cast<std::uint32_t>(Truncate(bottom));
    const float dx = x - left, dy = y - bottom;

    const float across = Faded(dx), up = Faded(dy);
    const float a = Slope(column, row, dx, dy), b = Slope(column + 1, row, dx - 1, dy);
    const float c = Slope(column, row + 1, dx, dy - 1), d = Slope(column + 1, row + 1, dx - 1, dy - 1);
    const float low = a + (b - a) * across, high = c + (d - c) * across;
    // The slopes reach the square root of one half, up and down.
    return Clamp01(0.5f + (low + (high - low) * up) * 0.70710678f);
}
