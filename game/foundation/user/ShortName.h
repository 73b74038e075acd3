#pragma once

#include <string>

#include "game/foundation/user/Anonymous.h"
#include "game/foundation/utilities/Shortened.h"

/// A player's name, cut to what a row has room for.
inline std::string ShortName(const std::string& name, int room = 16) {
    return Shortened(ShownName(name), room);
}
