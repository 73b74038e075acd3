#pragma once

#include <utility>
#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

class ControllableActor;

/// Gives each unit a place of its own around the spot to which all are sent, so that none has to push another
/// away. Who stands nearest to a place gets it, and whoever gets the spot itself comes last. Where the ground
/// has no room, several share the spot.
std::vector<std::pair<Ref<ControllableActor>, Vector3>> PlacesAround(
    Vector3 spot, std::vector<Ref<ControllableActor>> units);
