/*
 * Cuts, trims and replaces by searching from the front, comparing plain bytes.
 */
#include "engine/text/Strings.h"

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    std::size_t start = 0;
    for (std::size_t end; (end = text.find(separator, start)) != std::string_view::npos; start = end + 1)
        pieces.emplace_back(text.substr(start, end - start));
    // What follows the last separator is added even when empty, so there is one piece more than
    // separators.
    pieces.emplace_back(text.substr(start));
    return pieces;
}

std::vector<std::string> SplitList(std::string_view text, char separator) {
    std::vector<std::string> pieces = Split(text, separator);
    std::erase(pieces, "");
    return pieces;
}

// The result points into the given text and must not outlive it.
std::string_view Trimmed(std::string_view text) {
    constexpr const char* blanks = " \t\r\n";
    const std::size_t first = text.find_first_not_of(blanks);
    return first != std::string_view::npos ? text.substr(first, text.find_last_not_of(blanks) - first + 1)
                                           : "";
}

std::string Replaced(std::string_view text, std::string_view old, std::string_view by) {
    std::string result;
    std::size_t start = 0;
    // The search goes on behind each find, and what was put in is not searched again. An empty old
    // text would be found without end, so it changes nothing.
    for (std::size_t place; !old.empty() && (place = text.find(old, start)) != std::string_view::npos;
         start = place + old.size())
        result.append(text.substr(start, place - start)).append(by);
    return result.append(text.substr(start));
}
