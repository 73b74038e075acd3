#pragma once

#include "engine/objects/SceneObject.h"

/// Ends its object some seconds after each time that it comes on.
class DestroyIn : public Component {
public:
    static void Describe(ClassOf<DestroyIn>& it);

    float seconds = 0;
    /// With both of these it is put there and hidden, not destroyed.
    bool disableOnly = false;
    Ref<SceneObject> reParent;
    /// What its scale becomes then, unless this is zero.
    Vector3 restoreScale;

    /// Ends the object now, where other components' `Destroy` ends only themselves.
    void Destroy();

private:
    void OnEnabled() override { elapsedTime = 0; }
    void OnFrame() override;

    float elapsedTime = 0;
};
