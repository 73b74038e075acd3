#include "engine/network/Playout.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/network/Streamed.h"

namespace {

constexpr double Reserve = 2 * SecondsBetweenStates + 0.01;
constexpr double LongestLag = 1;
/// The share of the way by which the lag comes down with each quicker state.
constexpr double Recovery = 0.03;
/// A state that took so much longer than a later one tells of a long frame at either end, not of the line.
constexpr double LargestJitter = 0.1;
constexpr double LargestSlew = 0.08;

}  // namespace

void Playout::NoteArrival(double written, double now) {
    const double taken = std::clamp(now - written, -LongestLag, LongestLag);
    if (!lag) {
        delay = taken + Reserve;
        last = now;
    }
    lag = std::clamp(std::lerp(lag.value_or(taken), taken, Recovery), taken, taken + LargestJitter);
    delay = std::min(delay, taken + LargestJitter + Reserve);
}

double Playout::Advance(double now) {
    const double most = LargestSlew * std::abs(now - std::exchange(last, now));
    delay += std::clamp(lag.value_or(0) + Reserve - delay, -most, most);
    return now - delay;
}
