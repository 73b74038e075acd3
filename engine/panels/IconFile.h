#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Vector.h"

/// A line drawing on a grid of 64 by 64, y up. It has no colours; whoever shows it gives one.
struct Icon {
    static constexpr float Grid = 64;

    /// Corners joined by straight lines; curves are many short ones.
    struct Path {
        std::vector<Vector2> points;
        bool isClosed = false;
        /// Width of the line; 0 fills the path.
        float line = 0;
    };
    std::vector<Path> paths;
};

/// Reads the part of SVG that our icons use: paths of M, L, H, V, C, A, a and Z. Throws what it doesn't know,
/// naming the file.
Icon ReadIcon(std::string_view text, const std::string& name);
