/*
 * Writes and reads numbers with std::to_chars and std::from_chars, which pay no heed to the
 * locale. The writers share the handling of infinities, NaN and minus zero. The readers for typed
 * text first settle what commas and points mean, then rewrite the text into the one strict form
 * that Read accepts.
 */
#include "engine/text/NumberText.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/text/Strings.h"

namespace {

// A double has at most 309 digits before its point, and few are wanted after it.
using Buffer = char[400];

std::string NotFinite(double value) {
    return std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity";
}

/// Without the sign that a small negative number keeps when it is rounded to nothing.
std::string WithoutMinusZero(std::string text) {
    // "-0.00" holds nothing but these marks and loses its sign; "-0.04" has a 4 and keeps it.
    if (text[0] == '-' && text.find_first_not_of("-0.") == std::string::npos)
        text.erase(0, 1);
    return text;
}

template <class T>
std::string Shortest(T value) {
    if (!std::isfinite(value))
        return NotFinite(value);
    Buffer text;
    return WithoutMinusZero({text, std::to_chars(text, std::end(text), value, std::chars_format::fixed).ptr});
}

/// Takes out the commas between thousands; false when one stands elsewhere.
bool TakeOutCommas(std::string& text) {
    std::size_t comma = std::min(text.find_first_of(".eE"), text.size());
    if (text.find(',', comma) != std::string::npos)
        return false;
    const bool hasCommas = text.find(',') != std::string::npos;
    const std::size_t first = text.starts_with('-') ? 1 : 0;
    // Walks from the end of the whole part to the front, four places at a time. In "-12,345,678.5"
    // it goes from 11 to 7 and 3, finding a comma at both. In "1,5" it never starts, and the comma
    // left over refuses the text.
    while (hasCommas && comma > first + 3) {
        comma -= 4;
        if (text[comma] != ',' || comma == first)
            return false;
        text.erase(comma, 1);
    }
    return text.find(',') == std::string::npos;
}

template <class T>
std::optional<T> Read(std::string_view given) {
    std::string text(Trimmed(given));
    // std::from_chars takes no plus, so one is removed; "+-3" keeps its own and is refused.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.erase(0, 1);
    // Words such as "inf" are no numbers here.
    if (text.find_first_not_of("+-.,0123456789eE") != std::string::npos || !TakeOutCommas(text))
        return std::nullopt;
    T value{};
    const char* last = text.data() + text.size();
    const auto [end, error] = std::from_chars(text.data(), last, value);
    // Reading must reach the end: "0.025" as an int stops at the point and gives none.
    return error == std::errc() && end == last ? std::optional(value) : std::nullopt;
}

}  // namespace

std::string Fixed(double value, int decimals) {
    if (!std::isfinite(value))
        return NotFinite(value);
    Buffer text;
    // With at most 20 decimals the longest text has 331 characters, sign and point included, and
    // fits the buffer.
    const auto end =
        std::to_chars(text, std::end(text), value, std::chars_format::fixed, std::clamp(decimals, 0, 20)).ptr;
    return WithoutMinusZero({text, end});
}

std::string Grouped(double value, int decimals) {
    std::string text = Fixed(value, decimals);
    // Words must leave here, or "Infinity" would get commas between its letters.
    if (!std::isfinite(value))
        return text;
    const std::size_t first = text[0] == '-' ? 1 : 0;
    // Goes from the back, so that places further in front stay valid: 1234567 gets commas at 4 and
    // then at 1.
    for (std::size_t place = std::min(text.find('.'), text.size()); place > first + 3;)
        text.insert(place -= 3, 1, ',');
    return text;
}

std::string Plain(float value) {
    return Shortest(value);
}

std::string Plain(double value) {
    return Shortest(value);
}

std::optional<int> ReadInt(std::string_view text) {
    return Read<int>(text);
}

std::optional<float> ReadFloat(std::string_view text) {
    return Read<float>(text);
}

std::optional<float> ReadTyped(std::string_view given) {
    std::string text(Trimmed(given));
    const auto commas = std::ranges::count(text, ','), points = std::ranges::count(text, '.');
    const bool isLoneComma = commas == 1 && points == 0;
    const std::string_view digits = std::string_view(text).substr(text.find_first_not_of("+-") == 1 ? 1 : 0);
    // A lone comma that could stand between thousands is ambiguous, except after a leading zero:
    // "0,125" can only be a fraction.
    if (isLoneComma && !digits.starts_with('0') && ReadFloat(text))
        return std::nullopt;
    // Where the comma stands before decimals, points stand between thousands.
    const bool endsWithComma = commas == 1 && points > 0 && text.find(',') > text.rfind('.');
    // Swapping the marks turns "1.250,5" into "1,250.5" and "1.2.5" into "1,2,5", which is then
    // refused.
    if (isLoneComma || endsWithComma || (commas == 0 && points > 1))
        for (char& mark : text)
            mark = mark == ',' ? '.' : mark == '.' ? ',' : mark;
    return ReadFloat(text);
}

std::optional<float> ReadTypedWhole(std::string_view text) {
    std::string grouped(Trimmed(text));
    std::ranges::replace(grouped, '.', ',');
    // No thousands begin with nothing.
    const bool isFraction = grouped.find_first_not_of("+-") == grouped.find('0');
    const std::optional<int> whole = isFraction ? std::nullopt : ReadInt(grouped);
    return whole ? std::optional(float(*whole)) : ReadTyped(text);
}
