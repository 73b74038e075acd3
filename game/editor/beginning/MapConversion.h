#pragma once

#include <string>

#include "game/foundation/settings/GameModes.h"

/// Makes one of this player's maps, which nobody edits now, a map of another mode. Its land stays, with
/// scenery, sky and rules. Gates, starting places, waves and all else that a match is about are those of a
/// new map, so do it to a copy.
void ConvertOwnMap(const std::string& uid, GameType mode);
