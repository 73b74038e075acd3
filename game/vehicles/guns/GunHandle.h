#pragma once

#include "game/interaction/VRInteractableItem.h"

/// One of the two grips of a mounted gun. It stays where it is, and the visible hand rests on it.
class GunHandle : public VRInteractableItem {
public:
    static void Describe(ClassOf<GunHandle>& it) { it.Inherits<VRInteractableItem>(); }

    /// The hand that holds it has pulled its trigger.
    Event<Ref<VRInteractor>> Pulled;

    bool Pickup(Ref<VRInteractor> hand) override;
    void ACTION(Ref<VRInteractor> hand) override;
    void PICKUP_DROP(Ref<VRInteractor> hand) override;
};
