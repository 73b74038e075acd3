#pragma once

#include <string>
#include <string_view>

/// Two lower-case hexadecimal digits for each byte.
std::string Hex(std::string_view bytes);
