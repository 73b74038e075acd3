#pragma once

#include <string>
#include <vector>

#include "game/foundation/settings/MatchSettings.h"
#include "game/world/map/MapRecords.h"

// For which difficulties the waves of the edited map are written. The map has one list for its main
// difficulty; the others are derived from that, or written too.

/// Each may have waves of its own.
inline bool HasWrittenDifficulties(const MapRecords::World& map) {
    return map.supportsMultipleDifficulties && !map.autoDifficulties;
}

/// What is played at each difficulty stays the same: the lists change places.
void ChangeMainDifficulty(const std::string& name);

/// Gives one of the settings for difficulties that value, with which only the main list of each stage is
/// left. Ask first where `HasMultiDifficultiesDefined`.
void DropOtherDifficulties(const std::string& setting, bool value);
