#pragma once

#include <string>

#include "game/match/GameModes.h"
#include "game/world/map/MapRecords.h"

/// The modes for which maps are made, in the order in which they are offered.
inline constexpr GameType ModesOfMaps[] = {GameType::Defense, GameType::Protect,        GameType::Domination,
                                           GameType::Conquer, GameType::CaptureTheFlag, GameType::Supremacy,
                                           GameType::Survival};

/// A private map of this player, with an id of its own: flat land with all that a match of that mode needs,
/// its waves too. It isn't on the disk yet.
MapRecords::World NewMap(GameType mode, const std::string& title, const std::string& biome);
