#pragma once

#include <cstddef>
#include <string>
#include <string_view>

/// Where a byte of a text is, as an editor shows it: "line 3, column 14", both from 1.
std::string TextPlace(std::string_view text, std::size_t offset);
