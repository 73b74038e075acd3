#pragma once

#include "engine/panels/Theme.h"

/// Lets the player hear what a pointer did, from no place in the world.
void Hear(const Theme::Feedback& feedback);
