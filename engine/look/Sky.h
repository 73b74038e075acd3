#pragma once

#include "engine/data/Image.h"
#include "engine/maths/Vector.h"
#include "engine/scenery/Air.h"

/// A sky that has no picture: a gradient, thin clouds, and the ground.
class Sky {
public:
    explicit Sky(const Air& air);

    /// Red, green and blue light that comes from a direction of length 1, clouds aside.
    Vector3 LightFrom(Vector3 direction) const;
    /// With its clouds, as a picture of all directions.
    Image Painted() const;

    bool operator==(const Sky&) const = default;

private:
    Vector3 WithClouds(Vector3 light, Vector3 direction) const;

    Vector3 top;
    Vector3 horizon;
    Vector3 ground;
    float clouds;
};
