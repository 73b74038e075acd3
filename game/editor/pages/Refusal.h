#pragma once

#include <string>

/// Tells the player why nothing happens, by a sound and for a moment in the menu's banner. Takes the key of a
/// text.
void SayNo(const std::string& reason);
