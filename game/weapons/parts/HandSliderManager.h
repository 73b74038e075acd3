#pragma once

#include "engine/objects/SceneObject.h"

class VRGunSlide;

/// Beside a gun that has a slide for either hand. Only one of them is there and seen at a time: that for the
/// hand which holds the gun, or else for the player's main hand.
class HandSliderManager : public Component {
public:
    static void Describe(ClassOf<HandSliderManager>& it);

    Ref<VRGunSlide> vRGunSliderRight, vRGunSliderLeft;

private:
    void OnFirstFrame() override;
    void OnGrabb();
    void WeaponDropped();
    void ActivateSlider(bool isLeft) const;
};
