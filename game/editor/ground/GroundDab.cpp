/*
 * Brings the numbers of a touch into the range of a brush.
 */
#include "game/editor/ground/GroundDab.h"

#include <algorithm>
#include <cmath>

bool GroundDab::Tame() {
    constexpr float Widest = 0.5f;
    // Checked first, as `std::clamp` lets NaN through. One bad number spoils the sum.
    if (!std::isfinite(place.x + place.y + radius + force + height))
        return false;
    place = {std::clamp(place.x, 0.0f, 1.0f), std::clamp(place.y, 0.0f, 2.0f)};
    radius = std::clamp(radius, 0.0f, Widest);
    force = std::clamp(force, 0.0f, 1.0f);
    height = std::clamp(height, 0.0f, 1.0f);
    if (kind == Kind::Resize)
        number = std::clamp(number, 1, 5);
    else if (kind != Kind::Roll)
        number = std::clamp(number, 0, 3);
    // `Roll` keeps its number as it came.
    return true;
}
