#pragma once

#include "engine/objects/Transform.h"

class VRInteractor;

/// How a sign at that place stands to be read: toward the player's eyes, and level for them, also where they
/// look down at it.
Quaternion TurnToEyes(Vector3 place);

/// Puts a sign that is so many units wide beside a hand of the player, on the outer side, as large as the
/// player is. Further in, it would hide what the hand works on; further out, one wouldn't see all of it.
void PlaceBesideHand(Transform& sign, const VRInteractor& hand, float units);
