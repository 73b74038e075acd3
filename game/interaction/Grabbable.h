#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

class SnapDropZone;

/// A thing that this player can take up, let go of, and put into a `SnapDropZone`.
class Grabbable : public Component {
public:
    static void Describe(ClassOf<Grabbable>& it);

    /// Switching it off does not take the thing out of a hand.
    bool isGrabbable = true;

    Event<> Grabbed, Ungrabbed;
    Event<> SnappedToDropZone, UnsnappedFromDropZone;

    /// Takes it out of its zone too. False, and nothing happens, when it is held already or not grabbable.
    bool Grab();
    void Ungrab();
    bool IsGrabbed() const { return isGrabbed; }

    bool IsInDropZone() const { return bool(dropZone); }
    Ref<SnapDropZone> StoredDropZone() const { return dropZone; }

private:
    friend class SnapDropZone;

    bool isGrabbed = false;
    Ref<SnapDropZone> dropZone;
};
