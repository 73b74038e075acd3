#include "game/vehicles/guns/GunHandle.h"

#include "game/foundation/settings/AppSettings.h"

// The rig hands back what was held before a menu, wherever the player is by then. With a mouse both handles
// go together, and the rig knows of one.
bool GunHandle::Pickup(Ref<VRInteractor> hand) {
    constexpr float Reach = 0.8f;
    const bool isAtHand =
        !AppSettings::instance->FPSMode && Distance(hand->transform.Position(), transform.Position()) < Reach;
    return (!hand->alwaysCanGrab || isAtHand) && !interactionDisabled && VRInteractableItem::Pickup(hand);
}

void GunHandle::ACTION(Ref<VRInteractor> hand) {
    if (heldBy == hand)
        Pulled.Raise(hand);
    else
        VRInteractableItem::ACTION(hand);
}

// Also for players who never drop a weapon: they could not get off again.
void GunHandle::PICKUP_DROP(Ref<VRInteractor> hand) {
    if (heldBy == hand && getToggleToPickup())
        hand->Drop();
    else
        VRInteractableItem::PICKUP_DROP(hand);
}
