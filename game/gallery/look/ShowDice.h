#pragma once

#include "engine/PerGame.h"
#include "engine/maths/Random.h"

/// The luck of everybody in the show, so that it goes the same way in every run.
inline PerGame<Random> showDice{std::uint64_t(158)};
