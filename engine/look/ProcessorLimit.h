#pragma once

#include <optional>

#include "engine/scenery/Quality.h"

/// Keeps frames within what a processor can draw where there is no graphics card. It gives up shadows while
/// frames are slow, and takes them back when they are quick.
class ProcessorLimit {
public:
    Quality For(Quality wanted) const;
    /// A frame was drawn at this time, in seconds.
    void Count(double now);

private:
    bool hasShadows = true;
    std::optional<double> last;
    /// How long a frame takes of late, in seconds.
    double usual = 1 / 30.0;
    /// For how long frames have spoken for the other choice, in seconds.
    double doubt = 0;
};
