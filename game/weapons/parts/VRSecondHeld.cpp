/*
 * Makes a spot on a gun into a grip for the second hand. On creation it finds its gun and sets
 * itself up as an item; pickup and drop then switch the gun's usingSecondHeld if Steadies() allows
 * it.
 */
#include "game/weapons/parts/VRSecondHeld.h"

#include "game/weapons/guns/VRGunHandler.h"

void VRSecondHeld::Describe(ClassOf<VRSecondHeld>& it) {
    it.Inherits<VRInteractableItem>();
    it.Inherits<RecoilSettings>();
    it.Field("gunHandler", &VRSecondHeld::gunHandler);
}

void VRSecondHeld::OnCreated() {
    if (!gunHandler)
        gunHandler = object.GetAbove<VRGunHandler>(Inactive::Include);
    // The hand comes to the grip, never the grip to the hand.
    item = object;
    canBeHeld = distanceGrabEnable = false;
    // Has to follow the lookup above, which may only now have found the gun.
    parents = {gunHandler};
    VRInteractableItem::OnCreated();
}

Vector3 VRSecondHeld::GripPoint() const {
    return gunHandler->item->transform.PointToLocal(transform.Position());
}

bool VRSecondHeld::Pickup(Ref<VRInteractor> hand) {
    // The gun's flag is touched only after the base class has accepted the hand.
    if (!gunHandler || !VRInteractableItem::Pickup(hand))
        return false;
    if (Steadies())
        gunHandler->usingSecondHeld = true;
    PlaySound(pickupSound);
    return true;
}

void VRSecondHeld::Drop(bool addControllerVelocity, Ref<VRInteractor> hand) {
    if (gunHandler && Steadies())
        gunHandler->usingSecondHeld = false;
    PlaySound(dropSound);
    VRInteractableItem::Drop(addControllerVelocity, hand);
}
