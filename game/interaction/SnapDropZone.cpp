/*
 * Keeps at most one thing in a zone. `snapped` and the thing's `dropZone` point at each other and
 * are set and cleared together. `Catch` picks a zone, `ForceSnap` ties the thing to it, and
 * `ForceUnsnap` undoes that.
 */
#include "game/interaction/SnapDropZone.h"

#include "engine/objects/Find.h"
#include "engine/physics/RigidBody.h"
#include "game/interaction/Grabbable.h"

void SnapDropZone::Describe(ClassOf<SnapDropZone>& it) {
    it.Field("first", &SnapDropZone::first);
    it.Field("reach", &SnapDropZone::reach);
}

// Before anybody listens: it is no news for the room.
void SnapDropZone::OnCreated() {
    if (first)
        ForceSnap(*first);
}

void SnapDropZone::Catch(Grabbable& thing, Vector3 at) {
    Ref<SnapDropZone> nearest;
    float shortest = 0;
    for (const Ref<SnapDropZone>& zone : FindAll<SnapDropZone>()) {
        const float distance = Distance(zone->transform.Position(), at);
        // Full zones and those out of reach are passed over; of two equally near, the later one
        // wins.
        if (zone->snapped || distance > zone->reach || (nearest && distance > shortest))
            continue;
        nearest = zone;
        shortest = distance;
    }
    if (nearest)
        nearest->ForceSnap(thing);
}

void SnapDropZone::ForceSnap(Grabbable& thing) {
    if (snapped.Get() == &thing)
        return;
    // All old ties are cut before the new one is made. The thing's former zone thereby restores
    // its body first, or `wasKinematic` below would record that zone's setting instead of the
    // body's own.
    ForceUnsnap();
    thing.Ungrab();
    if (thing.dropZone)
        thing.dropZone->ForceUnsnap();

    snapped = thing;
    thing.dropZone = *this;
    if (const Ref<RigidBody> body = thing.object.Get<RigidBody>()) {
        wasKinematic = body->IsKinematic();
        body->SetKinematic(true);
    }
    Hold();
    thing.SnappedToDropZone.Raise();
}

void SnapDropZone::ForceUnsnap() {
    // Emptied before the event, so a listener that calls this again changes nothing.
    const Ref<Grabbable> thing = std::exchange(snapped, nullptr);
    if (!thing)
        return;
    thing->dropZone = nullptr;
    if (const Ref<RigidBody> body = thing->object.Get<RigidBody>())
        body->SetKinematic(wasKinematic);
    thing->UnsnappedFromDropZone.Raise();
}

// The thing does not become a child: other players know it by its path.
void SnapDropZone::Hold() {
    // Without a parent the thing doesn't follow the zone by itself; each call places it anew.
    if (snapped)
        snapped->transform.SetPlace(transform.Position(), transform.Rotation());
}
