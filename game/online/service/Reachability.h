#pragma once

#include <functional>

#include "engine/PerGame.h"

/// This device has a line to somewhere else: a cable or a radio that is up and has an address.
bool HasNetworkLine();

/// What the game asks; a test can put its own answer here.
inline PerGame<std::function<bool()>> isInternetReachable{&HasNetworkLine};
