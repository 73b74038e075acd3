#pragma once

#include "game/interaction/VRInteractableItem.h"
#include "game/weapons/guns/Recoil.h"

class VRGunHandler;

/// The place on a gun for the other hand; its object stands there. While it is held, both hands aim, and the
/// gun kicks as this says.
class VRSecondHeld : public VRInteractableItem, public RecoilSettings {
public:
    static void Describe(ClassOf<VRSecondHeld>& it);

    /// The one above it, unless set.
    Ref<VRGunHandler> gunHandler;

    /// As seen from the gun.
    Vector3 GripPoint() const;

    bool IsSecondGrip() const override { return true; }
    bool Pickup(Ref<VRInteractor> hand) override;
    void Drop(bool addControllerVelocity, Ref<VRInteractor> hand = nullptr) override;

protected:
    void OnCreated() override;

    virtual bool Steadies() const { return true; }
};
