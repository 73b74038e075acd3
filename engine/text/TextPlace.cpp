/*
 * Counts the line ends before the offset; columns are bytes, and an offset beyond the end counts
 * as the end.
 */
#include "engine/text/TextPlace.h"

#include <algorithm>

std::string TextPlace(std::string_view text, std::size_t offset) {
    const std::string_view before = text.substr(0, offset);
    const auto line = std::ranges::count(before, '\n') + 1;
    // Without a line end before it, npos + 1 wraps to 0, the start of the text.
    const std::size_t column = before.size() - (before.rfind('\n') + 1) + 1;
    return "line " + std::to_string(line) + ", column " + std::to_string(column);
}
