#pragma once

#include "engine/objects/SceneObject.h"

/// Can put its object back to where it was in its first frame. Kept for things that players shove about and
/// want back.
class MoveCylinder : public Component {
public:
    static void Describe(ClassOf<MoveCylinder>& it) { it.Method("Reset", &MoveCylinder::Reset); }

    void Reset() {
        transform.SetLocalPosition(startingPosition);
        transform.SetRotation(startingRotation);
    }

private:
    void OnFirstFrame() override {
        startingPosition = transform.LocalPosition();
        startingRotation = transform.Rotation();
    }

    /// Below its parent, which may have moved since.
    Vector3 startingPosition;
    /// In the world.
    Quaternion startingRotation;
};
