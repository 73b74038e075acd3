#pragma once

#include "engine/objects/SceneObject.h"

/// Wins the match when this player gets its head into a box, alive.
class EndVolumeController : public Component {
public:
    static void Describe(ClassOf<EndVolumeController>& it);

    /// The box is the cube of size 1 around this object, so its scale is the box's size.
    Ref<SceneObject> colliderTransform;
    /// Nobody wins there as long as the way out is barred.
    bool isBarred = false;

    /// The point is in the box, or within so many metres of its sides.
    bool Holds(Vector3 point, float leeway = 0) const;

private:
    void OnFirstFrame() override;
    void CheckPlayerInVolume();
};
