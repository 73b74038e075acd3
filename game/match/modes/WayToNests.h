#pragma once

#include <optional>

#include "game/match/modes/MatchMode.h"

// What comes before a way to nests that are far from the players' base.

/// With so many turrets around it, a base stands for minutes without its players. Each match begins with the
/// minerals for them.
bool HoldsAlone(Vector3 base);

/// To a tank or a ship that stands ready, for who is on foot and has far to go.
std::optional<MatchMode::Errand> RideTo(Vector3 nest);
