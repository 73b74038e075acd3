#pragma once

#include <string>
#include <string_view>

// What is kept in place of a secret: enough to know it again, and of no use to whoever steals the database.
// All but the last have a salt of their own.

/// For what people think up, and others could guess: slow on purpose.
std::string HashOfPhrase(std::string_view phrase);
bool IsPhrase(std::string_view phrase, const std::string& hash);

/// For long random keys, which no speed helps to guess.
std::string HashOfKey(std::string_view key);
bool IsKey(std::string_view key, const std::string& hash);
/// Always the same for a key, where the hash itself is looked up.
std::string HashToFind(std::string_view key);
