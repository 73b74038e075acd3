#pragma once

#include "engine/maths/Vector.h"

class BoxCollider;

/// How far a vehicle has to go, on level ground, to be out of the hull of any collector: that heeds others as
/// if they were round, and would end up in the cockpit of a long one.
Vector3 WayOutOfCollectors(const BoxCollider& vehicle);
