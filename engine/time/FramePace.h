#pragma once

#include "engine/PerGame.h"

/// Somebody waits for every frame of this game (see `GameSettings`). Where nobody does, wait for what goes on
/// beside it, so that every run is the same.
inline PerGame<bool> hasFramePace{false};
