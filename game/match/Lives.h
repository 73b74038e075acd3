#pragma once

#include <optional>

class ZelvorCharacter;

/// Is dead and, in a match that gives only so many lives, stays so.
bool IsOutOfLives(const ZelvorCharacter& character);

/// The team of which that is true of everybody, if there is one.
std::optional<int> TeamWithoutLives();
