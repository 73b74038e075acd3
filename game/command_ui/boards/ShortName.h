#pragma once

#include <string>

#include "engine/text/Utf8.h"

/// Another player's name, cut to what one can type as one's own: rows have room for no more.
inline std::string ShortName(const std::string& name) {
    constexpr std::size_t Longest = 16;
    return CountCharacters(name) > Longest ? FirstCharacters(name, Longest - 1) + "…" : name;
}
