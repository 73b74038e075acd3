#pragma once

#include <optional>
#include <string>

/// Tells the player why nothing happens, by a sound and for a moment in the menu's banner. Takes the key of a
/// text, and what it leaves a place for.
void SayNo(const std::string& reason, const std::string& part = "");

/// The same when the number that they have typed was limited, rounded or refused, so that it is another one
/// now. Takes none for what is no number; the last is the range of what may be typed.
void SayIfOther(std::optional<float> typed, float now, const std::string& shown, const std::string& allowed);
