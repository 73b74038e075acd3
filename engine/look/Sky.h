#pragma once

#include "engine/maths/Vector.h"
#include "engine/scenery/Air.h"
#include "engine/scenery/Lights.h"

/// What the sky looks like in each direction: a gradient, haze around the sun, thin clouds, and the ground.
class Sky {
public:
    /// Both colours and the light are taken as they are on a screen.
    Sky(const Air& air, const SunLight& sun, Vector3 toSun);

    /// Red, green and blue light that comes from a direction of length 1.
    Vector3 LightFrom(Vector3 direction) const;
    bool operator==(const Sky&) const = default;

private:
    Vector3 top;
    Vector3 horizon;
    Vector3 ground;
    Vector3 sunColour;
    Vector3 toSun;
    float sunHaze;
    float clouds;
};
