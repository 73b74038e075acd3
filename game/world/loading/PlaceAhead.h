#pragma once

#include <optional>
#include <string>

#include "game/world/map/MapRecords.h"

/// Of where the loading screen leads; in a room that of the master.
std::string SceneAhead();
/// What is played or edited there; none for a level, and for a map that isn't here yet.
std::optional<MapRecords::World> MapAhead();
/// As players read it; empty for what has no name.
std::string NameOfPlaceAhead();
