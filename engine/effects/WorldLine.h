#pragma once

#include <vector>

#include "engine/effects/LineLook.h"
#include "engine/objects/Component.h"

/// A band through points: a beam, the arc of a jump, a route. All of it may change in every frame.
class WorldLine : public Component, public LineLook {
public:
    static void Describe(ClassOf<WorldLine>& it);

    std::vector<Vector3> points;
    /// The points are seen from the object, and go where it goes.
    bool isLocal = false;

    std::vector<Vector3> PointsInWorld() const;
};
