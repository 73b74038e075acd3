#pragma once

#include <string>

#include "engine/text/Utf8.h"
#include "game/foundation/user/Anonymous.h"

/// A player's name, cut to what a row has room for: so many letters, or half as many East Asian signs.
inline std::string ShortName(const std::string& name, int room = 16) {
    constexpr char32_t FirstWideSign = 0x2E80;
    const std::string shown = ShownName(name);
    const std::u32string signs = Characters(shown);
    for (std::size_t i = 0; i < signs.size(); ++i) {
        room -= signs[i] >= FirstWideSign ? 2 : 1;
        if (room < 0)
            return ToUtf8(signs.substr(0, i - 1)) + "…";
    }
    return shown;
}
