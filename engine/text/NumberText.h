#pragma once

#include <optional>
#include <string>
#include <string_view>

// Numbers as text, the same in every country: a point before decimals, commas between thousands. What is cut
// off is rounded, halves to the even neighbour.

/// With commas and so many decimals: 1234567.8 gives "1,234,568".
std::string Grouped(double value, int decimals = 0);
/// With so many decimals and no commas: "1234.50".
std::string Fixed(double value, int decimals);
/// As short as it can be without losing anything: "0.5", "30".
std::string Plain(float value);
std::string Plain(double value);

/// All of a text as a number, written in one of these ways, blanks around it aside; none for anything else,
/// also for what does not fit. "1,5" is refused rather than read as 15.
std::optional<int> ReadInt(std::string_view text);
std::optional<float> ReadFloat(std::string_view text);

/// The same for what a player has typed, in the manner of any country: "2,5" is 2.5, and "1.250,5" is 1250.5.
/// None for "1,250", which is a thousand to some and little more than one to others.
std::optional<float> ReadTyped(std::string_view text);
/// The same where whole numbers are asked for, so that "1,250" and "1.250" are both a thousand and more.
/// "2,5" is still 2.5, for the caller to round.
std::optional<float> ReadTypedWhole(std::string_view text);
