#pragma once

#include "engine/objects/SceneObject.h"

class Grabbable;

/// A place for one `Grabbable`, which sits exactly on it and goes where it goes.
class SnapDropZone : public Component {
public:
    static void Describe(ClassOf<SnapDropZone>& it);

    // Set by the scene.
    /// What sits in it at first.
    Ref<Grabbable> first;
    /// It takes what a player lets go of so near, in metres. With 0 only code puts things in.
    float reach = 0;

    /// A thing that nobody holds is at this point: the nearest free zone in reach takes it.
    static void Catch(Grabbable& thing, Vector3 at);
    /// Takes the thing from any hand or other zone; what was in here has to leave.
    void ForceSnap(Grabbable& thing);
    void ForceUnsnap();
    Ref<Grabbable> Snapped() const { return snapped; }

private:
    void OnCreated() override;
    void OnLateFrame() override { Hold(); }

    void Hold();

    Ref<Grabbable> snapped;
    bool wasKinematic = false;
};
