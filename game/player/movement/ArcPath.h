#pragma once

#include <optional>
#include <vector>

#include "engine/physics/Physics.h"

/// A curve through the world, up to the first thing that it meets.
struct ArcPath {
    std::vector<Vector3> points;
    std::optional<Hit> hit;

    /// Sets off forward and bends down by a degree for each step of that length, then drops straight.
    static ArcPath Bent(Vector3 start, Quaternion rotation, float step, float drop, LayerMask layers);
    /// The way of a thrown thing, in steps of so many seconds and no longer than `longest`.
    static ArcPath Thrown(Vector3 start, Vector3 velocity, float gravity, float step, float longest,
                          LayerMask layers);

private:
    /// False when something was in the way.
    bool Extend(Vector3 way, LayerMask layers);
};
