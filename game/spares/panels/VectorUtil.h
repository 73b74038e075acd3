#pragma once

#include <array>

#include "engine/panels/Atlas.h"

/// Kept for pictures that take their part of an atlas as four numbers.
struct VectorUtil {
    /// x, y, width and height.
    static std::array<float, 4> ToVector(const Area& area) {
        return {area.low.x, area.low.y, area.Size().x, area.Size().y};
    }
};
