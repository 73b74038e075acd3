#pragma once

#include "engine/objects/SceneObject.h"

class TrackedBody;

/// A figure that shows how to glide: its hands follow two objects, and an arrow spans the way between them.
/// Kept for lessons that show a glide on the spot.
class JetPackAnimationController : public Component {
public:
    static void Describe(ClassOf<JetPackAnimationController>& it);

    Ref<TrackedBody> Ik;
    Ref<SceneObject> followLeftTarget, followRightTarget;
    /// A metre long, along its forward axis.
    Ref<SceneObject> arrow;

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;
};
