/*
 * Checks that a kind's measures lie within fixed limits, ends included; NaN fails.
 */
#include "engine/paths/WalkKind.h"

bool WalkKind::IsSound() const {
    const auto isWithin = [](float value, float low, float high) { return value >= low && value <= high; };
    return isWithin(radius, 0.05f, 50) && isWithin(height, 0.1f, 50) && isWithin(step, 0.02f, 10) &&
           isWithin(slope, 0, 85);
}
