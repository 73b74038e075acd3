#include "game/command_ui/hud/ReloadHint.h"

#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/ammunition/VisualAmmo.h"

namespace {

bool HoldsEmptyGun(const VRInteractor& hand) {
    const Ref<VisualAmmo> ammo = hand.heldItem ? hand.heldItem->object.Get<VisualAmmo>() : nullptr;
    return ammo && ammo->IsForHolderToReload();
}

}  // namespace

void ReloadHint::Describe(ClassOf<ReloadHint>& it) {
    it.Field("key", &ReloadHint::key);
    it.Field("gesture", &ReloadHint::gesture);
}

void ReloadHint::OnLateFrame() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool isEmpty =
        AskPlayer::MayFire() && (HoldsEmptyGun(*rig->RightHand) || HoldsEmptyGun(*rig->LeftHand));
    key->SetActive(isEmpty && AskPlayer::PlaysOnScreen());
    gesture->SetActive(isEmpty && !AskPlayer::PlaysOnScreen());
}
