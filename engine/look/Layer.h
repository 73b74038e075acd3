#pragma once

namespace filament {
class Renderer;
}

/// Something that is drawn into the pictures of a renderer beside its things, such as panels.
class Layer {
public:
    virtual ~Layer() = default;

    /// Before each picture: brings what it has in the renderer's world up to date. The size is that of the
    /// picture, or 0 when nothing will be drawn over it.
    virtual void Prepare(int width, int height) = 0;
    /// Draws over the finished picture.
    virtual void DrawOver(filament::Renderer& library) = 0;
};
