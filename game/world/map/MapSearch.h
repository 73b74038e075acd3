#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/world/map/MapRecords.h"

/// For lists of many maps: the same as `FindMap`, as work for a side task. Which copy of the map is in use
/// stays as it is.
std::function<std::optional<MapRecords::World>()> SearchForMap(const std::string& uid);
