#pragma once

#include "engine/objects/SceneObject.h"

class Collider;
class VRInteractor;

/// A fist: it gives an empty hand something to press buttons with and, while it is clenched, to push things.
/// It hurts nobody. There is none on a flat screen, in the editor, or while the hand holds something.
class PuncherController : public Component {
public:
    static void Describe(ClassOf<PuncherController>& it);

    bool rightHand = false;
    /// On a child, with the `PuncherDamager`.
    Ref<Collider> puncherCollider;

private:
    void OnCreated() override;
    void OnFrame() override;
};
