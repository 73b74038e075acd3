#pragma once

#include <optional>

#include "engine/maths/Vector.h"

/// Open ground some steps from somebody, where what falls from that height lands beside nothing solid, and
/// well away from aliens. There is a straight way to it. None under a roof, among walls or amid a swarm.
std::optional<Vector3> OpenPlaceNear(Vector3 feet, float skyHeight);
