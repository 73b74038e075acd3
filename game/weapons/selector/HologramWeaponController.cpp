/*
 * Sets the ghost's opacity late in each frame from its distance to the selector, once menu has
 * been set.
 */
#include "game/weapons/selector/HologramWeaponController.h"

#include "engine/maths/Numbers.h"
#include "engine/scenery/Model.h"

namespace {

constexpr float SelectorRadius = 0.15f, FaintestHologram = 0.05f;

}  // namespace

void HologramWeaponController::Describe(ClassOf<HologramWeaponController>& it) {
    it.Field("hologram", &HologramWeaponController::hologram);
    it.Field("colour", &HologramWeaponController::colour);
    it.Field("maxDistance", &HologramWeaponController::maxDistance);
}

float HologramWeaponController::Fade() const {
    const float gap = Distance(menu->transform.Position(), transform.Position()) - SelectorRadius;
    // The gap counts from the selector's edge. With maxDistance at 0.065, a gap up to 0.065 m
    // gives 0.05, 0.0975 m gives 0.525, and 0.13 m or more gives 1.
    return Blend(FaintestHologram, 1.f, Clamp01(gap / maxDistance - 1));
}

void HologramWeaponController::OnLateFrame() {
    if (menu)
        hologram->SetColour("colour", {colour.r, colour.g, colour.b, colour.a * Fade()});
}
