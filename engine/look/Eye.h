#pragma once

#include <cstdint>

#include "engine/maths/Matrix.h"

/// One eye of a headset and the texture for what it sees.
struct Eye {
    /// Of OpenGL, in the context that the renderer shares; colours are written as screens show them.
    std::uint32_t texture = 0;
    int width = 0;
    int height = 0;
    Matrix place;
    /// The edges of the picture, one metre ahead of the eye; left and bottom are below 0.
    float left = -1;
    float right = 1;
    float bottom = -1;
    float top = 1;
};
