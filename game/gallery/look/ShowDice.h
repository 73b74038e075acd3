#pragma once

#include "engine/PerGame.h"
#include "engine/maths/Random.h"

/// The luck of everybody in the show, so that a picture of it can be drawn again.
inline PerGame<Random> showDice{std::uint64_t(158)};
