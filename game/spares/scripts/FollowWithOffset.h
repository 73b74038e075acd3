#pragma once

#include "engine/objects/SceneObject.h"

/// Stays with another object. Kept for things that cannot hang on what they follow.
class FollowWithOffset : public Component {
public:
    static void Describe(ClassOf<FollowWithOffset>& it);

    Ref<SceneObject> target;
    /// Turns as the target does.
    bool followRotation = false;
    /// Stands before the target, lower by the offset, and looks at it.
    bool followYRotation = false;
    float followDistance = 0;
    /// Stands at the target, moved by the offset.
    bool followPosition = false;
    Vector3 offSet;

private:
    void OnFrame() override;
};
