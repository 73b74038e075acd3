#pragma once

#include "engine/objects/SceneObject.h"

class Collider;
class Obstacle;

/// The outline of something that is attacked, seen from above. Blows are measured to it and not to the
/// middle, which in a building lies beyond every reach.
class Outline {
public:
    Outline() = default;
    explicit Outline(SceneObject& target);

    /// The point itself, if that is inside or the target is gone. Of a building it is as high as the point
    /// where the walls allow; of a body, as high as its hit point, or as low as the legs of a walker allow.
    Vector3 NearestTo(Vector3 point) const;
    /// Where somebody who comes from this point stands to touch it: on the ground outside.
    Vector3 PlaceBeside(Vector3 point) const;

private:
    Ref<SceneObject> middle, hitPoint;
    // The first of these three that there is gives the shape.
    Ref<Obstacle> walls;
    Ref<Collider> hull;
    float radius = 0;
    bool hasLegs = false;
};
