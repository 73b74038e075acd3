#include "engine/rooms/SharedClock.h"

#include <algorithm>
#include <cmath>

namespace {

/// The clock runs at most so much faster or slower while it is put right.
constexpr double LargestSlew = 0.02;
constexpr double LargestSlewedError = 2;

}  // namespace

void SharedClock::Advance(double seconds) {
    local += seconds;
    const double error = wanted - offset;
    const double most = std::abs(error) > LargestSlewedError ? std::abs(error) : LargestSlew * seconds;
    offset += std::clamp(error, -most, most);
}

void SharedClock::Start(double time) {
    offset = wanted = time - local;
    count = 0;
}

void SharedClock::Learn(double asked, double answer) {
    const double roundTrip = local - asked;
    samples[static_cast<std::size_t>(count++) % samples.size()] = {roundTrip, answer + roundTrip / 2 - local};
    // The quickest answer tells the time best: the others have waited somewhere.
    const auto end = samples.begin() + std::min<std::ptrdiff_t>(count, samples.size());
    wanted = std::ranges::min_element(samples.begin(), end, {}, &Sample::roundTrip)->offset;
}

float SharedClock::RoundTrip() const {
    if (count == 0)
        return 0;
    // The middle one, so that a single long frame does not show.
    auto sorted = samples;
    const auto end = sorted.begin() + std::min<std::ptrdiff_t>(count, sorted.size());
    std::ranges::sort(sorted.begin(), end, {}, &Sample::roundTrip);
    return static_cast<float>(sorted[static_cast<std::size_t>(end - sorted.begin()) / 2].roundTrip);
}
