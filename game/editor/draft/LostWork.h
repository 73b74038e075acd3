#pragma once

#include "game/editor/ground/GroundSheet.h"
#include "game/world/map/MapRecords.h"

/// A map with its ground, as it is at some time.
struct WholeMap {
    MapRecords::World record;
    GroundSheet ground;
};

/// Whether things, waves or forms, colours and holes of the ground were deleted since then. What was changed
/// or moved is still there.
bool HasLostWork(const WholeMap& before, const WholeMap& now);
