#pragma once

#include "engine/data/Image.h"

struct Material;

/// A texture that changes while the game runs: code paints it, or a camera draws into it. It keeps its size.
/// All but a camera's work is done without a renderer, and is the same on every machine.
class LiveTexture {
public:
    explicit LiveTexture(Image image);

    int Width() const { return image.Width(); }
    int Height() const { return image.Height(); }

    /// What it shows now. What a camera drew is fetched from the graphics card, which takes some
    /// milliseconds.
    const Image& Read();
    /// For single pixels; the reference is good until the next frame.
    Image& Edit();
    /// A picture of another size is scaled.
    void Show(const Image& picture);
    /// Copies a material's `colourMap` times its `colour` over all of this, placed by `tiling` and `offset`:
    /// `Veil` and `Glass` blend by their cover, `Glow` adds, the others replace. A map that does not repeat
    /// leaves the rest as it is, like a stamp.
    void Paint(const Material& material);

    // For the renderer.
    /// Another number whenever code has changed it.
    int Version() const { return version; }
    void WasDrawn() { isOnCard = true; }

private:
    Image image;
    int version = 0;
    bool isOnCard = false;
};
