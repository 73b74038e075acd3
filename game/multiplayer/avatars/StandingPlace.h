#pragma once

#include <vector>

#include "engine/objects/Transform.h"

/// The first of the `places` around a spawn point that has ground, no wall on the way there and nobody on it;
/// the point itself when none has. Players who start at the same moment can't see each other yet, so each
/// begins to look at another place: that of its `rank`.
Vector3 FindStandingPlace(const Transform& spawn, const std::vector<Vector3>& places, int rank);
