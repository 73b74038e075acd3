#include "game/vehicles_ai/vehicles/guns/GunHandle.h"

// The rig hands back what was held before a menu, wherever the player is by then.
bool GunHandle::Pickup(Ref<VRInteractor> hand) {
    return !hand->alwaysCanGrab && !interactionDisabled && VRInteractableItem::Pickup(hand);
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
