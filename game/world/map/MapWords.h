#pragma once

#include <string>

/// A map's title or description, as players read it: those of maps that come with the game are in the
/// player's language, for which the English words are the key.
std::string WordsOfMap(const std::string& uid, const std::string& words);
