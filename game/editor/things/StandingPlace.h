#pragma once

#include "game/world/map/MapRecords.h"

/// Where a thing stands by its own feet whose `Position` is on the ground or on another thing. A piece of a
/// building is sunk into a slope, so that its lower side doesn't hang in the air.
Vector3 StandingPlace(const MapRecords::WorldActor& thing);
/// It isn't mostly hidden in the ground; nor high above all, if it is made to stand as a wall does.
bool IsOnGround(const MapRecords::WorldActor& thing);
