/*
 * Moves the visible trigger with the finger of the hand that holds the gun. Each frame the
 * pressure scales a shift and turn away from the rest pose saved on creation; a shot can cut this
 * link.
 */
#include "game/weapons/parts/VRGunTrigger.h"

#include "game/weapons/guns/VRGunHandler.h"

void VRGunTrigger::Describe(ClassOf<VRGunTrigger>& it) {
    it.Field("gunHandler", &VRGunTrigger::gunHandler);
    it.Field("pulledShift", &VRGunTrigger::pulledShift);
    it.Field("pulledTurn", &VRGunTrigger::pulledTurn);
    it.Field("resetToDefaultOnShoot", &VRGunTrigger::resetToDefaultOnShoot);
}

void VRGunTrigger::OnCreated() {
    defaultTriggerPosition = transform.LocalPosition();
    defaultTriggerRotation = transform.LocalRotation();
    if (resetToDefaultOnShoot)
        gunHandler->Fired.Add(*this, [this] { trackTrigger = false; });
}

void VRGunTrigger::OnFrame() {
    const float pressure = gunHandler->heldBy ? gunHandler->heldBy->vrInput->TriggerPressure() : 0;
    // Once a shot has cleared the flag, pressure must fall below 0.1 to set it again: 0.6 still
    // shows no pull, 0.05 does.
    trackTrigger = trackTrigger || pressure < 0.1f;
    const float pull = trackTrigger ? pressure : 0;
    if (std::exchange(shown, pull) == pull)
        return;
    transform.SetLocalPosition(defaultTriggerPosition + pulledShift * pull);
    transform.SetLocalRotation(defaultTriggerRotation * Quaternion::Euler(pulledTurn * pull));
}
