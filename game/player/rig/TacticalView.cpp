/*
 * Watches the pose of a hand frame by frame and swaps the held item once for each time the hand is
 * raised.
 */
#include "game/player/rig/TacticalView.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"

void TacticalView::OnFrame() {
    constexpr float Leeway = 30;
    if (!AppSettings::instance->ironManMode || AppSettings::instance->FPSMode)
        return;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const bool isHeldUp = Angle(transform.Forward(), Vector3::Up) < Leeway &&
                          Angle(-transform.Right(), rig.centerEyeAnchor->transform.Forward()) < Leeway;
    // Stores the new pose and tests the old one: down, up, up, down, up swaps in the second and
    // fifth frames only.
    if (std::exchange(toogle, isHeldUp) || !isHeldUp)
        return;
    if (rig.HoldsMultitool()) {
        rig.SelectInventoryItem(std::exchange(rig.prevItem, nullptr));
    } else {
        rig.prevItem = rig.MainHand()->heldItem;
        rig.SelectInventoryItem("Multi");
    }
}
