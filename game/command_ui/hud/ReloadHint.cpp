/*
 * Switches four reload hints on and off in each late frame, by what the player's two hands hold.
 * One hand that meets a condition is enough, and nothing shows while the player may not fire. It
 * needs the rig to exist.
 */
#include "game/command_ui/hud/ReloadHint.h"

#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/fire/FlameThrowerController.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

bool HoldsEmptyGun(const VRInteractor& hand) {
    const Ref<VisualAmmo> ammo = hand.heldItem ? hand.heldItem->object.Get<VisualAmmo>() : nullptr;
    return ammo && ammo->IsForHolderToReload();
}

bool HoldsEmptyTank(const VRInteractor& hand) {
    // Looked for above the held item too, as the thrower need not be on the object that is held.
    const auto thrower = hand.heldItem ? hand.heldItem->object.GetAbove<FlameThrowerController>() : nullptr;
    return thrower && thrower->currentAmmo <= 0;
}

bool HoldsUnworkedGun(const VRInteractor& hand) {
    const Ref<VRGunHandler> gun = hand.heldItem ? hand.heldItem->object.Get<VRGunHandler>() : nullptr;
    return gun && gun->NeedsWorking();
}

}  // namespace

void ReloadHint::Describe(ClassOf<ReloadHint>& it) {
    it.Field("key", &ReloadHint::key);
    it.Field("gesture", &ReloadHint::gesture);
    it.Field("slide", &ReloadHint::slide);
    it.Field("action", &ReloadHint::action);
}

void ReloadHint::OnLateFrame() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Takes one of the tests above and tries it on both hands.
    const auto either = [&](bool (*applies)(const VRInteractor&)) {
        return AskPlayer::MayFire() && (applies(*rig.RightHand) || applies(*rig.LeftHand));
    };
    const bool isOnScreen = AskPlayer::PlaysOnScreen();
    key->SetActive(isOnScreen && either(HoldsEmptyGun));
    gesture->SetActive(!isOnScreen && either(HoldsEmptyGun));
    slide->SetActive(!isOnScreen && either(HoldsEmptyTank));
    // Who knows it is quicker.
    constexpr float Hesitation = 1.5f;
    // Counts only while a held gun needs working, and falls back to 0 in the first frame when none
    // does. A gun worked within 1.5 seconds of each shot therefore never brings up the hint.
    secondsUnworked = !isOnScreen && either(HoldsUnworkedGun) ? secondsUnworked + FrameTime() : 0;
    action->SetActive(secondsUnworked > Hesitation);
}
