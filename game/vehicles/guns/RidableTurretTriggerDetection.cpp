/*
 * Watches in each frame how far the player's feet are from this object and, in the frame they come
 * within `radius`, frees both hands. Staying inside does nothing more, and stepping out arms it
 * again. Without a rig the player counts as outside.
 */
#include "game/vehicles/guns/RidableTurretTriggerDetection.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/vehicles/guns/GunHandles.h"

void RidableTurretTriggerDetection::Describe(ClassOf<RidableTurretTriggerDetection>& it) {
    it.Field("radius", &RidableTurretTriggerDetection::radius);
}

void RidableTurretTriggerDetection::OnFrame() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool isInside = rig && Distance(RigTravel::Feet(*rig), transform.Position()) < radius;
    // The grip key makes room by itself, and brings the weapon back afterwards.
    if (std::exchange(isPlayerInside, isInside) || !isInside || AppSettings::instance->FPSMode)
        return;
    // A hand that already holds a gun's handle is left alone, or stepping closer would tear it
    // off.
    if (!GunHandles::HeldBy(*rig->MainHand()))
        rig->PutAwayHeldItem();
    if (!GunHandles::HeldBy(*rig->SecondaryHand()))
        rig->SecondaryHand()->Drop();
}
