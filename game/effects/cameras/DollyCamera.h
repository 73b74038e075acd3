#pragma once

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

/// Glides its object along a smooth path, and keeps it looking at something.
class DollyCamera : public Component {
public:
    static void Describe(ClassOf<DollyCamera>& it);

    /// Its children are the waypoints.
    Ref<SceneObject> path;
    /// Where it glides to: 0 is the first waypoint, 1.5 half way from the second to the third.
    float pathPosition = 0;
    /// About how many seconds that takes.
    float damping = 3;
    /// May be none.
    Ref<SceneObject> lookAt;
    /// It aims so far above that.
    float lookAbove = 1;

    Vector3 PointAt(float position) const;

private:
    void OnEnabled() override { reached = pathPosition; }
    void OnLateFrame() override;

    float reached = 0;
};
