#pragma once

#include "engine/objects/SceneObject.h"

/// Marks a point on the way of the escorted collector.
class MinerWayPoints : public Component {
public:
    static void Describe(ClassOf<MinerWayPoints>& it) { it.Field("stage", &MinerWayPoints::stage); }

    int stage = 0;
};
