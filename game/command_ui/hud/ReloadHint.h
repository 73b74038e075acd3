#pragma once

#include "engine/objects/SceneObject.h"

/// Tells players how to reload, for as long as a gun in their hands is empty or has to be worked by hand.
class ReloadHint : public Component {
public:
    static void Describe(ClassOf<ReloadHint>& it);

    /// The one for a flat screen, and those for a headset: for guns, and for the flamethrower.
    Ref<SceneObject> key, gesture, slide;
    /// In a headset, for pumps and bolts between two shots.
    Ref<SceneObject> action;

private:
    void OnLateFrame() override;

    /// Since the shot before.
    float secondsUnworked = 0;
};
