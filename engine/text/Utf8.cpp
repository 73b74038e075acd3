#include "engine/text/Utf8.h"

#include <algorithm>

namespace {

constexpr char32_t Lost = 0xFFFD;

/// Takes the first character off a text that is not empty. Of broken text it takes one byte, and none is
/// given.
bool TakeCharacter(std::string_view& text, char32_t& character) {
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(0);
    const std::size_t length = first < 0x80 ? 1 : first < 0xC0 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    // The smallest character that needs this many bytes: anything less hides a character in a longer form.
    constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};

    character = length == 1 ? first : first & (0x7F >> length);
    bool good = length > 0 && first < 0xF8 && length <= text.size();
    for (std::size_t i = 1; good && i < length; ++i) {
        good = (byte(i) & 0xC0) == 0x80;
        character = character << 6 | (byte(i) & 0x3F);
    }
    const bool isHalf = character >= 0xD800 && character < 0xE000;
    good = good && character >= smallest[length] && character <= 0x10FFFF && !isHalf;
    text.remove_prefix(good ? length : 1);
    return good;
}

void Append(std::string& text, char32_t character) {
    const auto add = [&](char32_t bits) { text += static_cast<char>(bits); };
    if (character < 0x80) {
        add(character);
    } else if (character < 0x800) {
        add(0xC0 | character >> 6);
        add(0x80 | (character & 0x3F));
    } else if (character < 0x10000) {
        add(0xE0 | character >> 12);
        add(0x80 | (character >> 6 & 0x3F));
        add(0x80 | (character & 0x3F));
    } else {
        add(0xF0 | character >> 18);
        add(0x80 | (character >> 12 & 0x3F));
        add(0x80 | (character >> 6 & 0x3F));
        add(0x80 | (character & 0x3F));
    }
}

/// A run of capitals. Their small letters lie a fixed way behind, or, where that is 1, between them.
struct Capitals {
    char32_t first, last, toSmall;

    bool Has(char32_t letter) const {
        return letter >= first && letter <= last && (toSmall > 1 || (letter - first) % 2 == 0);
    }
};

constexpr Capitals AllCapitals[] = {
    {'A', 'Z', 32},    {0xC0, 0xD6, 32},  {0xD8, 0xDE, 32},  {0x100, 0x12E, 1},  {0x132, 0x136, 1},
    {0x139, 0x147, 1}, {0x14A, 0x176, 1}, {0x179, 0x17D, 1}, {0x400, 0x40F, 80}, {0x410, 0x42F, 32},
};

char32_t Upper(char32_t letter) {
    if (letter == 0xFF)
        return 0x178;
    for (const Capitals& capitals : AllCapitals)
        if (capitals.Has(letter - capitals.toSmall))
            return letter - capitals.toSmall;
    return letter;
}

char32_t Lower(char32_t letter) {
    if (letter == 0x178)
        return 0xFF;
    for (const Capitals& capitals : AllCapitals)
        if (capitals.Has(letter))
            return letter + capitals.toSmall;
    return letter;
}

std::string Changed(std::string_view text, char32_t (*change)(char32_t)) {
    std::u32string characters = Characters(text);
    std::ranges::transform(characters, characters.begin(), change);
    return ToUtf8(characters);
}

}  // namespace

bool IsUtf8(std::string_view text) {
    char32_t character = 0;
    while (!text.empty())
        if (!TakeCharacter(text, character))
            return false;
    return true;
}

std::u32string Characters(std::string_view text) {
    std::u32string characters;
    char32_t character = 0;
    while (!text.empty())
        characters += TakeCharacter(text, character) ? character : Lost;
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters)
        Append(text, character);
    return text;
}

std::size_t CountCharacters(std::string_view text) {
    return Characters(text).size();
}

std::size_t CountColumns(std::string_view text) {
    const std::u32string characters = Characters(text);
    // Korean letters, and nearly all that Chinese, Japanese and Korean are written in.
    const auto isWide = [](char32_t character) {
        return (character >= 0x1100 && character < 0x1200) || (character >= 0x2E80 && character < 0xFFE7);
    };
    return characters.size() + std::ranges::count_if(characters, isWide);
}

std::string FirstCharacters(std::string_view text, std::size_t count) {
    return ToUtf8(Characters(text).substr(0, count));
}

std::string FirstWords(std::string_view text, std::size_t count) {
    constexpr std::size_t LongestWord = 30;
    const std::u32string all = Characters(text);
    if (all.size() <= count)
        return std::string(text);
    std::size_t end = count - 1;
    if (const std::size_t blank = all.rfind(U' ', end); blank != all.npos && end - blank <= LongestWord)
        end = blank;
    return ToUtf8(all.substr(0, end)) + "…";
}

std::string UpperCase(std::string_view text) {
    return Changed(text, Upper);
}

std::string LowerCase(std::string_view text) {
    return Changed(text, Lower);
}

std::string ToAscii(std::string_view text) {
    return Changed(text, [](char32_t character) { return character < 0x80 ? character : U'?'; });
}
