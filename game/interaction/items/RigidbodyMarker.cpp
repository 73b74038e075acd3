/*
 * Freezes a body by switching it off next to a marker on the same object, and thaws it by
 * switching the body on again and destroying the marker.
 */
#include "game/interaction/items/RigidbodyMarker.h"

#include "engine/physics/RigidBody.h"

Ref<RigidbodyMarker> RigidbodyMarker::ReplaceRigidbodyWithMarker(RigidBody& body) {
    body.SetKinematic(true);
    body.SetEnabled(false);
    // Freezing twice gives back the marker that is already there.
    const Ref<RigidbodyMarker> known = body.object.Get<RigidbodyMarker>();
    return known ? known : body.object.Add<RigidbodyMarker>();
}

Ref<RigidBody> RigidbodyMarker::ReplaceMarkerWithRigidbody() {
    Ref<RigidBody> body = object.Get<RigidBody>();
    if (!body)
        body = object.Add<RigidBody>();
    body->SetKinematic(true);
    body->SetEnabled(true);
    Destroy();
    return body;
}
