#pragma once

#include <optional>

#include "engine/physics/Physics.h"

/// The ground above or below a place.
std::optional<Hit> FloorAt(Vector3 place);

/// Lays a copy of a decal onto the ground there, turned at random.
void LeaveMark(const SceneObject& mark, Vector3 place, float scale);
