#pragma once

#include <string>
#include <string_view>

/// The MD5 sum as 32 lower-case hexadecimal digits, as the web service expects it with a request. It tells
/// texts apart; it keeps no secret and proves no sender.
std::string Md5(std::string_view bytes);
