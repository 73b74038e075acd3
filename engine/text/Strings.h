#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The pieces between separators; empty ones count too, and an empty text is one of them.
std::vector<std::string> Split(std::string_view text, char separator);
/// As Split, but without the empty pieces: "3,7," gives "3" and "7".
std::vector<std::string> SplitList(std::string_view text, char separator = ',');
/// Without blanks and line ends at both ends.
std::string_view Trimmed(std::string_view text);
/// With every occurrence of one text replaced by another.
std::string Replaced(std::string_view text, std::string_view old, std::string_view by);
