#pragma once

#include <optional>
#include <string>

#include "game/world/map/MapFolder.h"

// Of a published map its maker may have a newer copy here, and plays the one that all others get.

/// Of the map on which the next match begins; without a version it is the usual copy.
void ChooseVersionToPlay(const std::string& uid, const std::optional<MapVersion>& version);
/// None unless another copy than the usual one of this map was chosen.
std::optional<MapVersion> VersionToPlay(const std::string& uid);
