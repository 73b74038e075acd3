#pragma once

#include "game/interaction/VRInteractableItem.h"

/// A loose cartridge. It goes into the gun in the other hand when it is held to a `VRBulletReceiver` there.
/// With a `DestroyIn` it goes when it has lain about so long.
class VRLoadableBullet : public VRInteractableItem {
public:
    static void Describe(ClassOf<VRLoadableBullet>& it);

    /// Only guns of the same one take it.
    int bulletId = 0;

    bool Pickup(Ref<VRInteractor> hand) override;
    void Drop(bool addControllerVelocity, Ref<VRInteractor> hand = nullptr) override;

protected:
    void Step() override;

private:
    void LieAbout(bool on) const;
};
