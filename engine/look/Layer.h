#pragma once

#include <cstdint>

#include "engine/maths/Matrix.h"

namespace filament {
class Renderer;
}

/// The picture that is about to be drawn.
struct Sight {
    /// Of the camera, or between the eyes of a headset.
    Matrix place;
    int width = 0;
    int height = 0;
    /// One bit for each layer of scene objects that it shows.
    std::uint32_t layers = ~0u;
    /// Whether something will be drawn over it: it is what the window shows.
    bool isScreen = true;

    bool Shows(int layer) const { return layers >> (layer & 31) & 1; }
};

/// Something that is drawn into the pictures of a renderer beside its things, such as panels.
class Layer {
public:
    virtual ~Layer() = default;

    /// Before each picture: brings what it has in the renderer's world up to date.
    virtual void Prepare(const Sight& sight) = 0;
    /// Draws over the finished picture.
    virtual void DrawOver(filament::Renderer&) {}
};
