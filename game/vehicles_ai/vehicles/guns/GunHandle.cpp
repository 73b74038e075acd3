#include "game/vehicles_ai/vehicles/guns/GunHandle.h"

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
