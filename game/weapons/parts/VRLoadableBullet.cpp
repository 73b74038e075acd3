/*
 * Loads a loose cartridge by hand. While it is held, each step looks at what the other hand holds
 * and offers the cartridge to the receivers found there. Once a gun takes it, the hand lets go and
 * the object is destroyed.
 */
#include "game/weapons/parts/VRLoadableBullet.h"

#include "game/interaction/pool/DestroyIn.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRBulletReceiver.h"

namespace {

constexpr int LoadedPulse = 30;

}  // namespace

void VRLoadableBullet::Describe(ClassOf<VRLoadableBullet>& it) {
    it.Inherits<VRInteractableItem>();
    it.Field("bulletId", &VRLoadableBullet::bulletId);
}

void VRLoadableBullet::LieAbout(bool on) const {
    if (const Ref<DestroyIn> end = item->Get<DestroyIn>())
        end->SetEnabled(on);
}

bool VRLoadableBullet::Pickup(Ref<VRInteractor> hand) {
    if (!VRInteractableItem::Pickup(hand))
        return false;
    // It has to get into the gun, not push it away.
    DisableObjectColliders(*item, true);
    LieAbout(false);
    return true;
}

void VRLoadableBullet::Drop(bool addControllerVelocity, Ref<VRInteractor> hand) {
    VRInteractableItem::Drop(addControllerVelocity, hand);
    LieAbout(true);
}

void VRLoadableBullet::Step() {
    VRInteractableItem::Step();
    const Ref<VRInteractableItem> other = heldBy ? heldBy->GetOtherController()->heldItem : nullptr;
    if (!other || isPickingUp)
        return;
    for (const Ref<VRBulletReceiver>& port : other->object.GetAllBelow<VRBulletReceiver>()) {
        // The gun is asked only once the cartridge is at its port. A refusal leaves it in the
        // hand, and the next port is tried.
        if (!port->IsReachedBy(*item) || !port->gunHandler->LoadBullet(*this))
            continue;
        // The pulse needs the holding hand, so it comes before the drop.
        heldBy->TriggerHapticPulse(LoadedPulse);
        heldBy->Drop();
        // Returning here keeps a second port from loading the same cartridge.
        return item->Destroy();
    }
}
