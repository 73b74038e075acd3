#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// All text of the game is UTF-8. These work on its characters, where std::string knows bytes only.

bool IsUtf8(std::string_view text);
/// The characters one by one; bytes that are no UTF-8 become U+FFFD, the sign for a lost character.
std::u32string Characters(std::string_view text);
std::string ToUtf8(std::u32string_view characters);

std::size_t CountCharacters(std::string_view text);
/// The room it takes on a line, in letters: East Asian signs are as wide as two.
std::size_t CountColumns(std::string_view text);
/// At most that many characters from the front.
std::string FirstCharacters(std::string_view text, std::size_t count);
/// The same with whole words only, where a text has blanks between them; "…" stands for the rest.
std::string FirstWords(std::string_view text, std::size_t count);

/// Latin and Cyrillic letters change: those of all languages of the game that have two cases.
std::string UpperCase(std::string_view text);
std::string LowerCase(std::string_view text);

/// With "?" for every character that ASCII lacks.
std::string ToAscii(std::string_view text);
