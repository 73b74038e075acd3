#include "engine/text/TimeSpan.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

TimeSpan TimeSpan::FromSeconds(double seconds) {
    if (std::isnan(seconds))
        return {};
    // The longest span that both signs have.
    constexpr std::int64_t longest = std::numeric_limits<std::int64_t>::max();
    const double ticks = seconds * Second;
    if (std::abs(ticks) >= static_cast<double>(longest))
        return {ticks > 0 ? longest : -longest};
    return {static_cast<std::int64_t>(ticks)};
}

std::string TimeSpan::Text() const {
    std::string text = ClockText({std::abs(Hours()), std::abs(Minutes()), std::abs(Seconds())});
    if (Days() != 0)
        text = std::to_string(std::abs(Days())) + '.' + text;
    if (const std::int64_t fraction = std::abs(ticks % Second); fraction != 0)
        text += '.' + std::to_string(Second + fraction).substr(1);
    return ticks < 0 ? '-' + text : text;
}

std::string ClockText(std::initializer_list<int> parts) {
    std::string text;
    for (const int part : parts) {
        if (!text.empty())
            text += ':';
        if (std::abs(part) < 10)
            text += '0';
        text += std::to_string(std::abs(part));
    }
    return std::ranges::any_of(parts, [](int part) { return part < 0; }) ? '-' + text : text;
}
