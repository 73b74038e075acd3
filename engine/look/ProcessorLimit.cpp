#include "engine/look/ProcessorLimit.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr double SlowSeconds = 1 / 12.0, QuickSeconds = 1 / 20.0;
/// Fewer may only be a scene that is loading.
constexpr int FramesInARow = 6;
constexpr float Step = 1.35f;

}  // namespace

Quality ProcessorLimit::For(const Sight& sight) const {
    Quality quality = sight.quality;
    quality.antialiasing = std::min(quality.antialiasing, 1);
    quality.resolution = std::min(quality.resolution, std::sqrt(pixels / float(sight.width * sight.height)));
    quality.shadows = std::min(quality.shadows, Quality::Shadows::Low);
    quality.occlusion = quality.wideBloom = false;
    quality.detail = std::min(quality.detail, 0.6f);
    return quality;
}

void ProcessorLimit::Count(double now) {
    const double seconds = now - std::exchange(last, now).value_or(now);
    slowFrames = seconds > SlowSeconds    ? std::max(slowFrames, 0) + 1
                 : seconds < QuickSeconds ? std::min(slowFrames, 0) - 1
                                          : 0;
    if (std::abs(slowFrames) < FramesInARow)
        return;
    pixels = std::clamp(slowFrames > 0 ? pixels / Step : pixels * Step, FewestPixels, MostPixels);
    slowFrames = 0;
}
