#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/text/TimeSpan.h"

/// A moment between the years 1 and 9999, in steps of 100 nanoseconds. Moments from different countries
/// compare rightly; only their texts depend on where the device is.
struct Date {
    /// Since the first moment of the year 1 in UTC.
    std::int64_t ticks = 0;

    /// What calendar and clock of a place show.
    struct Calendar {
        int year, month, day, hour, minute, second;
        /// How far its clocks are ahead of UTC.
        int minutesAhead;
    };

    static Date Now();
    /// From "2024-05-01T20:30:00+02:00"; also with a fraction of the second, with "Z" for UTC, with a blank
    /// for the "T", or as a day alone. Without a zone it is this device's time. None when it is no such text.
    static std::optional<Date> Read(std::string_view text);
    static std::optional<Date> ReadStored(std::string_view text);

    auto operator<=>(const Date&) const = default;
    TimeSpan operator-(Date earlier) const { return {ticks - earlier.ticks}; }
    Date operator+(TimeSpan span) const { return {ticks + span.ticks}; }

    /// On this device.
    Calendar Local() const;
    /// By this device's clock, with its distance from UTC: "2024-05-01T20:30:00+02:00".
    std::string Text() const;
    /// The form in which preferences and saved progress keep a date: one whole number, the ticks with the
    /// highest bit set.
    std::string Stored() const;
    /// The seconds that this device's clock counts since the start of 1970, as the web service expects them.
    /// In UTC they would be others.
    std::int64_t LocalSeconds() const;
};
