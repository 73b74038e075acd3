#pragma once

#include <optional>
#include <string>
#include <string_view>

/// A text as one value of a web address or form: whatever is no letter, digit or one of "-_.~" becomes "%"
/// and two digits for each byte, so that it can neither end the value nor add another. A blank becomes "%20".
std::string PercentEncoded(std::string_view text);
/// The way back; none when a "%" lacks its digits. A "+" stays a "+".
std::optional<std::string> PercentDecoded(std::string_view text);
