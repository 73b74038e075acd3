#pragma once

#include <optional>
#include <string>

#include "game/editor/MapThings.h"

/// What the catalogue calls by this id, as the record has it. That is a prop's template, an object of the
/// builder's own such as "Wall" or "OcclusionVolume_Runtime", what all players share in a match, such as
/// "RideableTurret", or a mark such as "Editor_PlayerSpawnPoint". None for any other id.
std::optional<MapThing> NewThing(const std::string& id);
