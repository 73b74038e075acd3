/*
 * Tracks whether a thing is held and raises an event when that changes.
 */
#include "game/interaction/Grabbable.h"

#include "game/interaction/SnapDropZone.h"

void Grabbable::Describe(ClassOf<Grabbable>& it) {
    it.Field("isGrabbable", &Grabbable::isGrabbable);
    it.Event("Grabbed", &Grabbable::Grabbed);
    it.Event("Ungrabbed", &Grabbable::Ungrabbed);
    it.Event("SnappedToDropZone", &Grabbable::SnappedToDropZone);
    it.Event("UnsnappedFromDropZone", &Grabbable::UnsnappedFromDropZone);
}

bool Grabbable::Grab() {
    if (isGrabbed || !isGrabbable)
        return false;
    // Leaves the zone first, so listeners to `UnsnappedFromDropZone` still find it not held.
    if (dropZone)
        dropZone->ForceUnsnap();
    isGrabbed = true;
    Grabbed.Raise();
    return true;
}

void Grabbable::Ungrab() {
    // Clears the flag before the event; a second call raises nothing.
    if (std::exchange(isGrabbed, false))
        Ungrabbed.Raise();
}
