#pragma once

#include "game/world/map/MapRecords.h"

/// Where a thing stands by its own feet whose `Position` is on the ground or on another thing. A piece of a
/// building is sunk into a slope, so that its lower side doesn't hang in the air.
Vector3 StandingPlace(const MapRecords::WorldActor& thing);
/// Whether a piece may be drawn there to join another one. It mustn't vanish in the ground, nor hang high
/// above all if it is made to stand, as a wall is; floors may. Where there is no ground it can't be wrong.
bool MayStandThere(const MapRecords::WorldActor& thing);
