#pragma once

#include "engine/maths/Vector.h"

class Box;
class Transform;

/// What a plate covers, as seen by the viewer: a metre ahead, in metres.
struct SeenPlate {
    SeenPlate(const Box& plate, const Transform& viewer);

    bool IsBeside(const SeenPlate& other) const;
    /// So much higher it would stand clear above the other; 0 where neither hides the other.
    float LiftOver(const SeenPlate& other) const;

    bool isAhead = false;
    Vector2 middle, half;
};
