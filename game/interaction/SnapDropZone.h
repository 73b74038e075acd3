#pragma once

#include "engine/objects/SceneObject.h"

class Grabbable;

/// A place for one `Grabbable`, which sits exactly on it and goes where it goes.
class SnapDropZone : public Component {
public:
    static void Describe(ClassOf<SnapDropZone>&) {}

    /// Takes the thing from any hand or other zone; what was in here has to leave.
    void ForceSnap(Grabbable& thing);
    void ForceUnsnap();
    Ref<Grabbable> Snapped() const { return snapped; }

private:
    void OnLateFrame() override { Hold(); }

    void Hold();

    Ref<Grabbable> snapped;
    bool wasKinematic = false;
};
