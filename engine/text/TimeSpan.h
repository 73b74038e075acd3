#pragma once

#include <compare>
#include <cstdint>
#include <initializer_list>
#include <string>

/// A length of time in steps of 100 nanoseconds; it may be negative.
struct TimeSpan {
    static constexpr std::int64_t Second = 10'000'000;
    static constexpr std::int64_t Minute = 60 * Second;
    static constexpr std::int64_t Hour = 60 * Minute;
    static constexpr std::int64_t Day = 24 * Hour;

    std::int64_t ticks = 0;

    static TimeSpan FromSeconds(double seconds);

    auto operator<=>(const TimeSpan&) const = default;
    double TotalSeconds() const { return static_cast<double>(ticks) / Second; }

    // What a clock with days shows: 90 minutes are 1 hour and 30 minutes.
    int Days() const { return static_cast<int>(ticks / Day); }
    int Hours() const { return static_cast<int>(ticks % Day / Hour); }
    int Minutes() const { return static_cast<int>(ticks % Hour / Minute); }
    int Seconds() const { return static_cast<int>(ticks % Minute / Second); }

    /// In full: "02:03:04", with days and a fraction only where there are any "1.02:03:04.5000000".
    std::string Text() const;
};

/// Numbers as a clock shows them, each with two digits at least: {2, 5} gives "02:05".
std::string ClockText(std::initializer_list<int> parts);
