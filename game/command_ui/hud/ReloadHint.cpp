#include "game/command_ui/hud/ReloadHint.h"

#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/fire/FlameThrowerController.h"

namespace {

bool HoldsEmptyGun(const VRInteractor& hand) {
    const Ref<VisualAmmo> ammo = hand.heldItem ? hand.heldItem->object.Get<VisualAmmo>() : nullptr;
    return ammo && ammo->IsForHolderToReload();
}

bool HoldsEmptyTank(const VRInteractor& hand) {
    const auto thrower = hand.heldItem ? hand.heldItem->object.GetAbove<FlameThrowerController>() : nullptr;
    return thrower && thrower->currentAmmo <= 0;
}

}  // namespace

void ReloadHint::Describe(ClassOf<ReloadHint>& it) {
    it.Field("key", &ReloadHint::key);
    it.Field("gesture", &ReloadHint::gesture);
    it.Field("slide", &ReloadHint::slide);
}

void ReloadHint::OnLateFrame() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const auto either = [&](bool (*applies)(const VRInteractor&)) {
        return AskPlayer::MayFire() && (applies(*rig.RightHand) || applies(*rig.LeftHand));
    };
    const bool isOnScreen = AskPlayer::PlaysOnScreen();
    key->SetActive(isOnScreen && either(HoldsEmptyGun));
    gesture->SetActive(!isOnScreen && either(HoldsEmptyGun));
    slide->SetActive(!isOnScreen && either(HoldsEmptyTank));
}
