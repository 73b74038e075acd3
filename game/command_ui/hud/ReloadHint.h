#pragma once

#include "engine/objects/SceneObject.h"

/// Tells players how to reload, for as long as a gun in their hands is empty.
class ReloadHint : public Component {
public:
    static void Describe(ClassOf<ReloadHint>& it);

    /// The one for a flat screen, and the one for a headset.
    Ref<SceneObject> key, gesture;

private:
    void OnLateFrame() override;
};
