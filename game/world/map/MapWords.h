#pragma once

#include <string>

#include "game/foundation/settings/MatchSettings.h"

/// A map's title or description, as players read it: those of maps that come with the game are in the
/// player's language, for which the English words are the key.
std::string WordsOfMap(const std::string& uid, const std::string& words);
/// The difficulty that it names; Normal when it names none, and the player's own for names that nobody knows.
MatchSettings::Difficulty DifficultyOfMap(const std::string& name);
