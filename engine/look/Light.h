#pragma once

#include <cmath>

#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

/// A colour as people give it, by its brightness on a screen, as the amounts of light that screen sends out.
inline Vector3 LightOf(Colour colour) {
    const auto light = [](float shown) {
        return shown <= 0.04045f ? shown / 12.92f : std::pow((shown + 0.055f) / 1.055f, 2.4f);
    };
    return {light(colour.r), light(colour.g), light(colour.b)};
}
