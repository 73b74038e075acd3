#pragma once

#include <optional>
#include <string>

#include "game/online/maps/MapParcel.h"

// Copies of maps, as private ones of this player's own.

/// What stands in the record of such a copy, with a title that no other map of this player has; none when the
/// original makes no sense.
std::optional<std::string> RecordOfOwnCopy(const std::string& record, const std::string& uid);
/// What its folder here keeps of the land at other sizes: see `OtherSizes`.
void AddOtherSizes(MapParcel::ByName& files, const std::string& uid);
/// All its files, for `PlaceForOwnMap`, of a map that `FindMap` has just returned. Throws when the record has
/// been damaged meanwhile.
MapParcel::ByName FilesOfOwnCopy(const MapRecords::World& map, const std::string& uid);
