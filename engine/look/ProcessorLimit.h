#pragma once

#include <optional>

#include "engine/look/Sight.h"

/// Keeps frames within what a processor can draw where there is no graphics card. It gives up pixels while
/// frames are slow, and takes them back when they are quick.
class ProcessorLimit {
public:
    Quality For(const Sight& sight) const;
    /// A frame was drawn at this time, in seconds.
    void Count(double now);

private:
    static constexpr float MostPixels = 800 * 450, FewestPixels = 512 * 288;

    float pixels = MostPixels;
    std::optional<double> last;
    int slowFrames = 0;  // in a row; quick ones count below 0
};
