/*
 * Scalar helpers for rounding, clamping, stepping and wrapping; the rounding functions pick the
 * whole number first and leave the range check and the cast to Truncate.
 */
#include "engine/maths/Numbers.h"

#include <algorithm>
#include <cmath>
#include <limits>

int Truncate(double value) {
    if (std::isnan(value))
        return 0;
    // Casting a double outside the range of int is undefined, so the clamp comes first; infinities
    // end at the limits too.
    constexpr double lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp(value, lowest, highest));
}

int RoundToEven(double value) {
    return Truncate(std::nearbyint(value));
}

int RoundToNearest(double value) {
    return Truncate(std::round(value));
}

float Snap(float value, float step) {
    return step != 0 ? std::nearbyint(value / step) * step : value;
}

float Clamp01(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}

float Blend(float a, float b, float share) {
    return std::lerp(a, b, Clamp01(share));
}

float MoveToward(float from, float to, float distance) {
    return from + std::clamp(to - from, -distance, distance);
}

float InverseBlend(float a, float b, float value) {
    return a != b ? Clamp01((value - a) / (b - a)) : 0;
}

float Repeat(float value, float length) {
    if (length == 0)
        return 0;
    const float rest = value - std::floor(value / length) * length;
    // Just below a multiple, rounding can reach the length itself.
    return rest < length && rest >= 0 ? rest : 0;
}

float PingPong(float value, float length) {
    // With length 3, 4 repeats in 6 as 4, lies 1 from the peak and gives 2.
    return length - std::abs(Repeat(value, 2 * length) - length);
}
