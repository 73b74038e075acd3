#pragma once

#include <string>

#include "engine/text/Utf8.h"

/// A text, cut to what a row has room for: so many letters, or half as many East Asian signs.
inline std::string Shortened(const std::string& text, int room) {
    constexpr char32_t FirstWideSign = 0x2E80;
    const std::u32string signs = Characters(text);
    for (std::size_t i = 0; i < signs.size(); ++i) {
        room -= signs[i] >= FirstWideSign ? 2 : 1;
        if (room < 0)
            return ToUtf8(signs.substr(0, i - 1)) + "…";
    }
    return text;
}
