#pragma once

#include <cstdint>
#include <functional>
#include <span>

#include "engine/maths/Quaternion.h"

/// What one eye is to see.
struct EyePicture {
    /// A texture of OpenGL that is to hold it, with colours as on screens.
    std::uint32_t texture = 0;
    int width = 0, height = 0;
    /// As seen from the middle of the player's floor.
    Vector3 position;
    Quaternion rotation;
    /// The edges of the picture, at 1 m in front of the eye; left and bottom are below 0.
    float left = 0, right = 0, bottom = 0, top = 0;
};

/// Paints the pictures of both eyes, and is done with them when it returns.
using PaintEyes = std::function<void(std::span<const EyePicture>)>;
