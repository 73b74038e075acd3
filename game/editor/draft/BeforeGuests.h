#pragma once

#include <functional>
#include <map>
#include <string>

#include "game/world/map/MapRecords.h"

// Guests may change all of a map, and nobody can take that back for them. So what it was before they came
// stays beside it, as private maps of its maker's: one from before the first guests of a room, and one from
// before the last who found new work of the maker's. The next ones take their places, unless the maker has
// gone on with them; the second stays for ten minutes at least.

/// Files by their names.
using FilesOfMap = std::map<std::string, std::string>;

/// Work for a side task, which throws when it fails. `news` are the files that the map's folder may lack.
std::function<void()> CopyBeforeGuests(const MapRecords::World& map, std::function<FilesOfMap()> news,
                                       bool areFirst);
