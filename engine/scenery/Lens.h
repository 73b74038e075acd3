#pragma once

#include "engine/maths/Colour.h"

/// How a camera looks: along its forward axis.
struct Lens {
    float fieldOfView = 60;  // degrees from bottom to top
    float nearest = 0.05f;
    float farthest = 1000;
    /// Above 0 there is no perspective, and the picture reaches so many metres up from its middle.
    float orthographicSize = 0;

    /// `None` lets the cameras before it show, and leaves a picture clear there.
    enum class Background { Sky, Colour, None };
    Background background = Background::Sky;
    Colour backgroundColour{0, 0, 0};
};
