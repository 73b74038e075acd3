#include "game/player/flat/FPSVRInputBridge.h"

#include "engine/input/Input.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/flat/FlatHands.h"
#include "game/vehicles/guns/GunHandles.h"

void FPSVRInputBridge::Describe(ClassOf<FPSVRInputBridge>& it) {
    it.RunsAfter<FlatHands>();
    it.Field("hand", &FPSVRInputBridge::hand);
}

void FPSVRInputBridge::OnEnabled() {
    rig = object.GetAbove<ZelvorPlayerController>();
    controller = object.GetAbove<FPSController>();
    hand->vrInput->ForwardFrom(*this);
    // It is the crosshair that chooses what is taken, not where the hand happens to hang.
    hand->disableCheckHover = true;
    hand->Hover(nullptr);
}

void FPSVRInputBridge::OnDisabled() {
    if (rig->object.IsDying())
        return;
    for (const std::string& action : std::set(held))
        Release(action);
    hand->vrInput->ForwardFrom(nullptr);
    hand->disableCheckHover = false;
}

void FPSVRInputBridge::OnFrame() {
    const bool isAiming = !controller->IsMouseFree();
    const bool isGunner = rig->isOnVehicle || GunHandles::HeldBy(*hand);
    if (hand->IsLeftHand()) {
        Follow("ACTION", isGunner ? "Arc" : "Pulse", isAiming);
        return;
    }
    // From above the mouse selects and orders by itself, and the multitool only builds.
    Follow("ACTION", "Fire",
           !rig->hoveringUI && !controller->handsRest && (!controller->IsFromAbove() || rig->IsPlacing()));
    Follow("TELEPORT", "Arc", isAiming && !isGunner);
}

void FPSVRInputBridge::Follow(const std::string& action, std::string_view source, bool isAllowed) {
    const KeyState& key = input->Get(source);
    // A click that is over within its frame is let go of in the next one.
    if (!isAllowed || !key.isHeld || key.wentDown)
        Release(action);
    if (isAllowed && key.wentDown) {
        held.insert(action);
        hand->vrInput->SendMessageToInteractor(action);
    }
}

void FPSVRInputBridge::Release(const std::string& action) {
    if (held.erase(action))
        hand->vrInput->SendMessageToInteractor(action + "Released");
}

bool FPSVRInputBridge::ActionPressed(const std::string& action) const {
    // The grip stays closed around whatever the hand has, so that no key has to be held for it.
    return action == "PICKUP_DROP" ? bool(hand->heldItem) : held.contains(action);
}

Vector2 FPSVRInputBridge::PadPos(int side) const {
    if (!rig->isOnVehicle)
        return {};
    if (side == 0)
        return {0, input->Get("Vertical").value};
    return {input->Get("Horizontal").value, input->Get("Jump").value - input->Get("Sink").value};
}

bool FPSVRInputBridge::PadPressed() const {
    return !hand->IsLeftHand() && !controller->IsMouseFree() && input->Get("Second hand").isHeld;
}
