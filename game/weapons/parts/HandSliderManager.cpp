/*
 * Keeps the gun's `slide`, its two slide objects and its model in step with the hand that holds
 * it. The pickup and drop events, hooked up on the first frame, both end in ActivateSlider.
 * Nothing is polled, so a change of the main-hand setting shows only at the next of these events.
 */
#include "game/weapons/parts/HandSliderManager.h"

#include "engine/scenery/Model.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRGunSlide.h"

void HandSliderManager::Describe(ClassOf<HandSliderManager>& it) {
    it.Field("vRGunSliderRight", &HandSliderManager::vRGunSliderRight);
    it.Field("vRGunSliderLeft", &HandSliderManager::vRGunSliderLeft);
}

void HandSliderManager::OnFirstFrame() {
    VRGunHandler& gun = *object.Get<VRGunHandler>();
    gun.pickupEvent.Add(*this, &HandSliderManager::OnGrabb);
    gun.dropEvent.Add(*this, &HandSliderManager::WeaponDropped);
    // The gun may have been picked up before the events were hooked up, so the first state is set
    // directly.
    if (gun.heldBy)
        OnGrabb();
    else
        WeaponDropped();
}

void HandSliderManager::OnGrabb() {
    ActivateSlider(object.Get<VRGunHandler>()->heldBy->IsLeftHand());
}

void HandSliderManager::WeaponDropped() {
    ActivateSlider(AppSettings::instance && AppSettings::instance->mainHand == AppSettings::MainHand::Left);
}

void HandSliderManager::ActivateSlider(bool isLeft) const {
    const Ref<VRGunSlide> used = isLeft ? vRGunSliderLeft : vRGunSliderRight,
                          other = isLeft ? vRGunSliderRight : vRGunSliderLeft;
    object.Get<VRGunHandler>()->slide = used;
    used->object.SetActive(true);
    other->object.SetActive(false);
    // The bone is found by the name of the unused slide's object, so the two names have to match.
    if (const Ref<Model> look = object.Get<Model>())
        look->hiddenBones = {other->object.Name()};
}
