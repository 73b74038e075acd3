#pragma once

#include "engine/look/Sight.h"

namespace filament {
class Renderer;
}

/// Something that is drawn into the pictures of a renderer beside its things, such as panels.
class Layer {
public:
    virtual ~Layer() = default;

    /// Before each picture: brings what it has in the renderer's world up to date.
    virtual void Prepare(const Sight& sight) = 0;
    /// Draws over the finished picture.
    virtual void DrawOver(filament::Renderer&) {}
};
