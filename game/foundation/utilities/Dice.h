#pragma once

#include "engine/PerGame.h"
#include "engine/maths/Random.h"

/// For all that chance decides and that may differ from player to player: `dice->Int(0, 6)`. In tests they
/// fall the same in every run; a game that somebody plays gives them a new seed.
inline PerGame<Random> dice{std::uint64_t{1}};
