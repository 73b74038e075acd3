#pragma once

#include <vector>

#include "engine/maths/Vector.h"

/// How much of a way there is: to its goal, to the nearest point that can be reached, or not even a start.
enum class PathStatus { None, Partial, Complete };

/// A way along the ground, with the points where it bends; the first is its start, the last its end.
struct Path {
    PathStatus status = PathStatus::None;
    std::vector<Vector3> corners;

    float Length() const;
};
