#pragma once

#include "engine/objects/SceneObject.h"

/// Tells players how to reload, for as long as a gun in their hands is empty.
class ReloadHint : public Component {
public:
    static void Describe(ClassOf<ReloadHint>& it);

    /// The one for a flat screen, and those for a headset: for guns, and for the flamethrower.
    Ref<SceneObject> key, gesture, slide;

private:
    void OnLateFrame() override;
};
