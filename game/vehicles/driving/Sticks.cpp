/*
 * Reads the pads of both controllers into a `Sticks`, as far as the grips on the handles allow,
 * and plays the driving effect on a worn vest while `move` is not zero. The rig has to exist by
 * then.
 */
#include "game/vehicles/driving/Sticks.h"

#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles/guns/GunHandles.h"

Sticks Sticks::Of(const GunHandles& handles, bool byMainHand) {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const bool leftTurns = byMainHand ? rig.MainHand() == rig.LeftHand : rig.LeftStickTurns();
    Sticks sticks;
    // The leading hand's grip is what counts, even if the other pad moves: with unswapped sticks
    // the right hand on its handle lets the left pad drive, wherever the left hand is.
    sticks.hasControl = handles.IsHeldBy(byMainHand ? *rig.MainHand() : *rig.RightHand);
    if (sticks.hasControl)
        sticks.move = (leftTurns ? rig.RightHand : rig.LeftHand)->vrInput->PadPosition();
    if (handles.IsHeldByBoth())
        sticks.turn = (leftTurns ? rig.LeftHand : rig.RightHand)->vrInput->PadPosition();
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn();
        vest && sticks.move != Vector2())
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::DrivingVehicle);
    return sticks;
}
