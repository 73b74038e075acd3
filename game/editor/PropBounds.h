#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Bounds.h"

/// Of all models of a piece of scenery, around its own place. None for what has no model.
std::optional<Bounds> BoundsOfProp(const SceneObject& prop);
/// How high a piece with these bounds stands on its feet. That is 0 for all but those that were made to span
/// a gorge.
float FeetOf(const Bounds& prop);
