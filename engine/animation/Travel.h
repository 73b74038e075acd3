#pragma once

#include "engine/models/Rig.h"

// A clip may carry its model along: over the ground, and around. One bone does that for all others.

/// How far that bone has gone and turned since the clip's start.
BonePlace TravelledBy(const Clip& clip, int bone, float time);
/// The step from one such place to another, as seen from the first.
BonePlace StepBetween(const BonePlace& from, const BonePlace& to);
/// Where the bone would be if it had stayed on the spot.
BonePlace OnTheSpot(const BonePlace& place, const BonePlace& travelled);
