/*
 * Merges changes into a table and tidies names that other players will read; a name passes through
 * several steps whose order decides what is left of it.
 */
#include "engine/rooms/RoomData.h"

#include <algorithm>

#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"

namespace {

constexpr std::size_t LongestName = 64;

bool IsHidden(char32_t character) {
    const auto isWithin = [&](char32_t first, char32_t last) {
        return character >= first && character <= last;
    };
    return isWithin(0, 0x1F) || isWithin(0x7F, 0x9F) || isWithin(0x200B, 0x200F) ||
           isWithin(0x2028, 0x202E) || isWithin(0x2060, 0x206F) || character == 0xFEFF ||
           // These only change how others look, or stand for a letter that isn't there.
           character == 0xAD || character == 0x34F || character == 0x61C || isWithin(0x115F, 0x1160) ||
           isWithin(0x180B, 0x180F) || character == 0x3164 || isWithin(0xFE00, 0xFE0F) ||
           character == 0xFFA0 || isWithin(0xE0000, 0xE0FFF);
}

/// Looks like the usual one.
bool IsBlank(char32_t character) {
    return character == 0xA0 || (character >= 0x2000 && character <= 0x200A) || character == 0x202F ||
           character == 0x205F || character == 0x3000;
}

}  // namespace

void ApplyChanges(ValueTable& table, const ValueTable& changes) {
    for (const auto& [name, value] : changes) {
        // Erasing a name that the table lacks does nothing, so a none for a missing entry is
        // harmless.
        if (value.IsNone())
            table.erase(name);
        else
            table[name] = value;
    }
}

std::string CleanName(std::string_view name) {
    // Cut in bytes first, so that a huge name is not decoded whole: 512 bytes hold 64 characters
    // of up to 4 bytes, and as much again for hidden ones.
    std::u32string characters = Characters(name.substr(0, LongestName * 8));
    std::erase_if(characters, IsHidden);
    std::ranges::replace_if(characters, IsBlank, U' ');
    // Counted after the hidden ones have gone, so that they use up none of the 64. The result may
    // be empty.
    characters.resize(std::min(characters.size(), LongestName));
    return std::string(Trimmed(ToUtf8(characters)));
}
