#include "engine/time/Clock.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float SmoothingShare = 0.1f;

}  // namespace

int Clock::FrameRate() const {
    if (pinnedFrameRate > 0)
        return pinnedFrameRate;
    return smoothFrameTime > 0 ? static_cast<int>(std::lround(1 / smoothFrameTime)) : 0;
}

void Clock::Advance(float seconds) {
    ++frame;
    realFrameTime = seconds;
    realNow += seconds;
    frameTime = std::min(seconds * scale, LongestFrame);
    now += frameTime;
    smoothFrameTime = frame == 1 ? seconds : std::lerp(smoothFrameTime, seconds, SmoothingShare);
}
