#pragma once

#include <algorithm>

/// How much work a picture may take. It can change in any frame.
struct Quality {
    /// Against jagged edges: 2, 4 or 8 samples a pixel; 1 only smooths the finished picture, 0 does nothing.
    int antialiasing = 4;
    /// The share of the picture's width and height that is really drawn, from 0.25 to 1. Panels on the screen
    /// stay sharp.
    float resolution = 1;

    enum class Shadows { None, Low, Medium, High };
    Shadows shadows = Shadows::High;
    float shadowDistance = 120;  // low ones reach about a third as far
    float ShadowReach() const { return shadowDistance * (shadows == Shadows::Low ? 0.3f : 1.0f); }

    bool occlusion = true;
    /// The light around bright things is finer and reaches farther.
    bool wideBloom = true;
    /// Things count as so many times their size when their level of detail is chosen.
    float detail = 1;

    /// Light is worked out for each corner of a mesh only, nothing but land and floors shows shadows, and the
    /// picture is not finished with bloom, occlusion or smooth edges. To switch it loads all that is shown
    /// anew.
    bool isPlain = false;
    /// With all that goes with it.
    void MakePlain() {
        isPlain = true;
        resolution = 1;
        shadows = std::min(shadows, Shadows::Low);
        detail = std::min(detail, 0.2f);
    }

    /// Without a graphics card the window gets no more than the processor can draw, whatever is asked above.
    bool sparesProcessor = true;

    bool operator==(const Quality&) const = default;
};
