#pragma once

#include <string>

// "Custom" is the difficulty at which players meet waves that they have written themselves.

/// Whether there can be such a match: in what comes with the game, and only where waves decide.
bool IsCustomModeAllowed(const std::string& sceneName, const std::string& mode);
/// The player has won that level at Hard or more.
bool IsCustomModeUnlocked(const std::string& sceneName);
