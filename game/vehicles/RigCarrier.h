#pragma once

#include "engine/objects/SceneObject.h"

class VRInteractableItem;

/// Takes this player's rig along with an object, as if it hung there.
class RigCarrier {
public:
    /// From where it stands.
    void Lift(const Transform& by);
    /// With the head above this place, facing its way, and with empty hands.
    void Seat(const Transform& seat);
    /// To be called when the object has moved. What the rig has turned and moved by itself since the last
    /// call is kept.
    void Carry();
    /// Upright. One who is not leaving by arc or jet pack, or is `sentOff`, is put at the exit.
    void SetDown(Vector3 exit, bool sentOff = false);

private:
    Ref<SceneObject> holder;
    // Of the rig, seen from the holder.
    Vector3 offset;
    Quaternion turn;
    // When it was carried last.
    Quaternion holderRotation, rigRotation;
    Vector3 rigPosition;
    /// What was put away for the ride.
    Ref<VRInteractableItem> weapon;
};
