#pragma once

#include <math/mat4.h>

#include "engine/look/Light.h"
#include "engine/look/Upload.h"
#include "engine/maths/Matrix.h"

// Our numbers as the renderer's library takes them.

inline filament::math::float3 Floats(Vector3 v) {
    return {v.x, v.y, v.z};
}

inline filament::math::float4 Floats(Vector3 v, float last) {
    return {v.x, v.y, v.z, last};
}

inline filament::math::float4 Floats(Colour colour) {
    return {colour.r, colour.g, colour.b, colour.a};
}

/// Both spaces of a place, the inner and the outer one, are ours and become the card's.
inline filament::math::mat4f PlaceOnCard(const Matrix& place) {
    return {Floats(ToCard(-place.right), 0), Floats(ToCard(place.up), 0), Floats(ToCard(place.forward), 0),
            Floats(ToCard(place.origin), 1)};
}
