#pragma once

#include "engine/objects/SceneObject.h"

/// Where a point that has gone into something stays. A creature's collider is far wider than its body, so
/// there it is the nearest bone.
struct StickingPlace {
    StickingPlace(SceneObject& target, Vector3 tip);

    /// What to move along with.
    Ref<SceneObject> part;
    Vector3 point;
};
