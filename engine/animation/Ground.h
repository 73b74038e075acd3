#pragma once

#include <optional>

#include "engine/maths/Vector.h"

/// What feet can stand on. Physics or paths know it, but bones need not know them.
class Ground {
public:
    virtual ~Ground() = default;

    struct Footing {
        Vector3 point;
        /// Away from the ground.
        Vector3 normal;
    };
    /// The first ground straight below a point, down to a depth.
    virtual std::optional<Footing> Below(Vector3 point, float depth) = 0;
};
