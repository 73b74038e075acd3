#pragma once

#include <algorithm>

#include "engine/maths/Vector.h"

/// The space between two corners, its sides along the axes of the world.
struct Bounds {
    Vector3 low, high;

    Vector3 Centre() const { return (low + high) / 2; }
    Vector3 Size() const { return high - low; }
    bool Contains(Vector3 point) const { return Nearest(point) == point; }
    /// The point in here that is nearest to another one.
    Vector3 Nearest(Vector3 point) const {
        return {std::clamp(point.x, low.x, high.x), std::clamp(point.y, low.y, high.y),
                std::clamp(point.z, low.z, high.z)};
    }
    /// The smallest bounds around both.
    Bounds Joined(const Bounds& other) const {
        return {
            {std::min(low.x, other.low.x), std::min(low.y, other.low.y), std::min(low.z, other.low.z)},
            {std::max(high.x, other.high.x), std::max(high.y, other.high.y), std::max(high.z, other.high.z)}};
    }
};
