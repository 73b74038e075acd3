#pragma once

#include "engine/maths/Colour.h"

/// The light of a far sun. It shines along the forward axis of what carries it.
struct SunLight {
    Colour colour{1, 0.9f, 0.78f};
    float strength = 7;  // lights a white wall, hit straight on, with about a third of this
    bool shadows = true;
    float size = 1.6f;  // of its disc in the sky, in degrees

    bool operator==(const SunLight&) const = default;
};

/// A lamp shines all around, or in a cone along its forward axis.
struct LampLight {
    Colour colour{1, 0.93f, 0.82f};
    float strength = 10;   // as that of the sun, at one metre
    float range = 10;      // metres; nothing farther away is lit
    float angle = 360;     // degrees across the cone; 180 and more shines all around
    bool shadows = false;  // only of cones, and of two at a time

    bool operator==(const LampLight&) const = default;
};
