#pragma once

#include <vector>

#include "engine/maths/Vector.h"

/// Of so many places evenly around a centre, those that no wall cuts off from it and that lie on the ways.
std::vector<Vector3> GetPlayerSpawnPositions(int count, float radius, Vector3 center);
