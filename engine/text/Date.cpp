/*
 * Turns dates into text and back, with ticks in UTC counted from the first moment of year 1 as the
 * common form. Read takes a text apart with Pieces, adds up the ticks of its parts and then
 * subtracts the offset from UTC. The way out goes through the C library's local time, so Text and
 * Local depend on the time zone of the device, while the stored form doesn't.
 */
#include "engine/text/Date.h"

#include <charconv>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <limits>

namespace {

using std::chrono::sys_days;

/// The ticks at a day's first moment, by the calendar.
constexpr std::int64_t TicksAt(std::chrono::year_month_day day) {
    constexpr sys_days first = std::chrono::year(1) / 1 / 1;
    return (sys_days(day) - first).count() * TimeSpan::Day;
}

constexpr std::int64_t Start1970 = TicksAt(std::chrono::year(1970) / 1 / 1);
// The first tick of year 10000, which is itself no longer allowed.
constexpr std::int64_t Beyond = TicksAt(std::chrono::year(10000) / 1 / 1);

// Half a second before 1970 gives -1. Subtracting first would leave -0.5 seconds, which integer
// division turns into 0.
std::time_t SecondsSince1970(std::int64_t ticks) {
    // Divided first, so that the seconds before 1970 are rounded down too.
    return ticks / TimeSpan::Second - Start1970 / TimeSpan::Second;
}

std::tm LocalTime(std::int64_t ticks) {
    const std::time_t seconds = SecondsSince1970(ticks);
    std::tm time{};
    localtime_r(&seconds, &time);
    return time;
}

/// How far this device's clocks are ahead of UTC when they show this time.
std::int64_t SecondsAhead(std::int64_t localTicks) {
    // The local reading is split up as if it were UTC, and mktime then takes the same fields as
    // local time. One hour ahead of UTC, 12:00 comes back as 11:00 UTC, and the difference is
    // 3600.
    std::tm time{};
    const std::time_t asUtc = SecondsSince1970(localTicks);
    gmtime_r(&asUtc, &time);
    // Lets the library find out whether summer time holds; gmtime_r has set it to 0, which means
    // that it doesn't.
    time.tm_isdst = -1;
    return asUtc - std::mktime(&time);
}

/// Reads a text from the front, piece by piece; after the first misfit nothing fits any more.
class Pieces {
public:
    explicit Pieces(std::string_view text) : rest(text) {}

    bool Good() const { return good; }
    bool AtEnd() const { return rest.empty(); }
    // For what may be missing: a misfit takes nothing and leaves `good` alone, whereas Need makes
    // it final.
    bool Next(char wanted) {
        if (!rest.starts_with(wanted))
            return false;
        rest.remove_prefix(1);
        return true;
    }
    void Need(char wanted) { good = Next(wanted) && good; }

    // Takes exactly so many digits. There is no lower limit, so a month of 00 passes here and is
    // refused by the calendar check in Read.
    int Number(std::size_t digits, int highest) {
        int number = 0;
        for (std::size_t i = 0; i < digits; ++i)
            number = number * 10 + Digit();
        good = good && number <= highest;
        return number;
    }

    /// A fraction of a second in ticks; digits beyond the seventh are dropped.
    std::int64_t Fraction() {
        std::int64_t ticks = 0;
        // Each digit is worth a tenth of the one before, so ".25" adds a quarter of a second. Once
        // the worth has reached 0, further digits are still taken but add nothing.
        std::int64_t worth = TimeSpan::Second;
        do
            ticks += Digit() * (worth /= 10);
        while (good && !rest.empty() && rest[0] >= '0' && rest[0] <= '9');
        return ticks;
    }

private:
    int Digit() {
        good = good && !rest.empty() && rest[0] >= '0' && rest[0] <= '9';
        // After a misfit nothing more is taken, which also ends the loop in Fraction.
        if (!good)
            return 0;
        const int digit = rest[0] - '0';
        rest.remove_prefix(1);
        return digit;
    }

    std::string_view rest;
    bool good = true;
};

std::string Digits(int number, std::size_t count) {
    const std::string text = std::to_string(number);
    return text.size() < count ? std::string(count - text.size(), '0') + text : text;
}

}  // namespace

Date Date::Now() {
    const auto since1970 = std::chrono::system_clock::now().time_since_epoch();
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, TimeSpan::Second>>;
    return {Start1970 + std::chrono::duration_cast<Ticks>(since1970).count()};
}

std::optional<Date> Date::Read(std::string_view text) {
    Pieces pieces(text);
    const int year = pieces.Number(4, 9999);
    pieces.Need('-');
    const int month = pieces.Number(2, 12);
    pieces.Need('-');
    const int day = pieces.Number(2, 31);
    const std::chrono::year_month_day date = std::chrono::year(year) / month / day;
    // The calendar refuses days such as 30 February, but it knows a year 0, which would lie before
    // the first tick.
    if (!pieces.Good() || !date.ok() || year == 0)
        return std::nullopt;

    std::int64_t ticks = TicksAt(date);
    if (pieces.Next('T') || pieces.Next(' ')) {
        ticks += pieces.Number(2, 23) * TimeSpan::Hour;
        pieces.Need(':');
        ticks += pieces.Number(2, 59) * TimeSpan::Minute;
        if (pieces.Next(':'))
            ticks += pieces.Number(2, 59) * TimeSpan::Second;
        if (pieces.Next('.'))
            ticks += pieces.Fraction();
    }

    std::int64_t ahead = 0;
    // A text without an offset is meant in the time of this device.
    if (pieces.AtEnd()) {
        ahead = SecondsAhead(ticks) * TimeSpan::Second;
    } else if (!pieces.Next('Z')) {
        const bool isBehind = pieces.Next('-');
        if (!isBehind)
            pieces.Need('+');
        ahead = pieces.Number(2, 14) * TimeSpan::Hour;
        pieces.Need(':');
        ahead += pieces.Number(2, 59) * TimeSpan::Minute;
        ahead = isBehind ? -ahead : ahead;
    }
    // "12:00+02:00" becomes 10:00 in UTC.
    ticks -= ahead;
    // The range is checked only after the shift, since an offset can push the first hours of year
    // 1 below 0 or the last of 9999 beyond the end.
    if (!pieces.Good() || !pieces.AtEnd() || ticks < 0 || ticks >= Beyond)
        return std::nullopt;
    return Date{ticks};
}

// The two highest bits tell how the date was meant; the ticks themselves are always in UTC.
constexpr std::int64_t TicksOnly = (std::int64_t{1} << 62) - 1;
constexpr std::int64_t MeantLocally = std::numeric_limits<std::int64_t>::min();

std::optional<Date> Date::ReadStored(std::string_view text) {
    std::int64_t stored = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), stored);
    // Drops the two marks, so the ticks can't be negative, however the text was stored.
    const std::int64_t ticks = stored & TicksOnly;
    if (error != std::errc() || end != text.data() + text.size() || ticks >= Beyond)
        return std::nullopt;
    return Date{ticks};
}

std::string Date::Stored() const {
    // The mark is the sign bit, so the text is a negative number: 5 ticks become
    // -9223372036854775803, and ReadStored gets 5 back.
    return std::to_string(ticks | MeantLocally);
}

Date::Calendar Date::Local() const {
    const std::tm time = LocalTime(ticks);
    return {time.tm_year + 1900,
            time.tm_mon + 1,
            time.tm_mday,
            time.tm_hour,
            time.tm_min,
            time.tm_sec,
            static_cast<int>(time.tm_gmtoff / 60)};
}

std::string Date::Text() const {
    const Calendar it = Local();
    // The sign is taken from all the minutes, because half an hour behind has 0 hours and would
    // lose it. Fractions of a second are dropped.
    return Digits(it.year, 4) + '-' + Digits(it.month, 2) + '-' + Digits(it.day, 2) + 'T' +
           ClockText({it.hour, it.minute, it.second}) + (it.minutesAhead < 0 ? '-' : '+') +
           ClockText({std::abs(it.minutesAhead) / 60, std::abs(it.minutesAhead) % 60});
}

std::int64_t Date::LocalSeconds() const {
    // Seconds since 1970 as the clocks here show them, with the offset that holds at that moment.
    return SecondsSince1970(ticks) + LocalTime(ticks).tm_gmtoff;
}
