#pragma once

#include <optional>

#include "engine/maths/Vector.h"

class TalvecAISystem;

/// Whether the unit, at this place, would stand before the eyes of a player on its side, in his line of fire,
/// or closer than anybody likes. While it doesn't fight, and he sees no enemy ahead, it heeds his
/// `WalkingView`.
bool StandsInTheWay(const TalvecAISystem& unit, Vector3 place);
/// Where it is out of the way: beside that player or behind, or further ahead where there is no room for
/// that. None if it is in nobody's way, or can't get out.
std::optional<Vector3> PlaceOutOfTheWay(const TalvecAISystem& unit);
