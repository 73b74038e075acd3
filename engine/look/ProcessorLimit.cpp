#include "engine/look/ProcessorLimit.h"

#include <algorithm>
#include <utility>

namespace {

/// Far enough apart that what shadows cost does not lead from one to the other.
constexpr double SlowSeconds = 1 / 27.0, QuickSeconds = 1 / 42.0;
constexpr double SecondsOfDoubt = 2;
/// A longer frame is a scene that is loading, and says no more than this.
constexpr double LongestFrame = 0.2;
/// Long and short frames take turns, so that none alone tells how quick they are.
constexpr double ShareOfLast = 0.1;

}  // namespace

Quality ProcessorLimit::For(Quality wanted) const {
    wanted.MakePlain();
    if (!hasShadows)
        wanted.shadows = Quality::Shadows::None;
    return wanted;
}

void ProcessorLimit::Count(double now) {
    const double seconds = std::min(now - std::exchange(last, now).value_or(now), LongestFrame);
    usual += (seconds - usual) * ShareOfLast;
    const bool speaksAgainst = hasShadows ? usual > SlowSeconds : usual < QuickSeconds;
    doubt = std::max(doubt + (speaksAgainst ? seconds : -seconds), 0.0);
    if (doubt < SecondsOfDoubt)
        return;
    hasShadows = !hasShadows;
    doubt = 0;
}
