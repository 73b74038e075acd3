#pragma once

#include <string>
#include <string_view>

// What is kept in place of a secret: enough to know it again, and of no use to whoever steals the database.

/// For what people think up, and others could guess: slow on purpose.
std::string HashOfPhrase(std::string_view phrase);
bool IsPhrase(std::string_view phrase, const std::string& hash);

/// For long random keys, which no speed helps to guess. Always the same for a key, so that it can be looked
/// up.
std::string HashToFind(std::string_view key);
/// Older databases have keys with a salt, which stands before the hash.
bool IsSaltedKey(std::string_view key, const std::string& hash);
