#pragma once

#include "engine/maths/Vector.h"

class BoxCollider;

// How far a vehicle has to go, on level ground, to be out of the hulls of others. Those heed each other as if
// they were round, and the long ones would end up in its cockpit.

Vector3 WayOutOfCollectors(const BoxCollider& vehicle);
Vector3 WayOutOfTanks(const BoxCollider& vehicle);
