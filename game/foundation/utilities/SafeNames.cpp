/*
 * Decides whether foreign text may become part of a path, and joins map id and file name only when
 * both pass.
 */
#include "game/foundation/utilities/SafeNames.h"

#include <algorithm>

bool IsMapId(std::string_view text) {
    return !text.empty() && text.size() <= 64 && std::ranges::all_of(text, [](char sign) {
        return (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z') || (sign >= '0' && sign <= '9') ||
               sign == '-';
    });
}

bool IsFileName(std::string_view text) {
    if (text.empty() || text.size() > 255 || text == "." || text == "..")
        return false;
    // Unsigned, because bytes of "ß" or "ä" could otherwise be negative and count as control
    // characters.
    return std::ranges::none_of(text, [](unsigned char sign) {
        return sign == '/' || sign == '\\' || sign == ':' || sign < ' ' || sign == 127;
    });
}

std::optional<std::string> MapFile(std::string_view mapId, std::string_view fileName) {
    if (!IsMapId(mapId) || !IsFileName(fileName))
        return {};
    return std::string(mapId) + "/" + std::string(fileName);
}
