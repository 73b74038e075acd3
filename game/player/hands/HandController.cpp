/*
 * In each frame, turns the buttons of one hand into curl and trigger values and passes them to the
 * HandPoseController of the rig's avatar. Steady keeps a pose name that OnFrame applies anew as
 * long as the hand is empty, so the pose returns after an item was held meanwhile.
 */
#include "game/player/hands/HandController.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/hands/HandPoseController.h"

namespace {

Ref<HandPoseController> PosesOfRigAbove(const SceneObject& hand) {
    return hand.GetAbove<ZelvorPlayerController>()->LocalAvatar->Get<HandPoseController>();
}

}  // namespace

void HandController::Describe(ClassOf<HandController>& it) {
    it.RunsAfter<VRInteractor>();
}

void HandController::Steady(const std::string& poseName) {
    const VRInteractor& hand = *object.Get<VRInteractor>();
    // The exchange stores the new name and yields the old one, so the pose is cleared once, when a
    // name gives way to none. With an item in the hand the pose is left, as it may be the item's.
    if (const bool ends = !std::exchange(steadying, poseName).empty() && poseName.empty();
        ends && !hand.heldItem)
        PosesOfRigAbove(object)->ClearPose(hand.IsLeftHand());
}

void HandController::OnFrame() {
    const Ref<HandPoseController> poses = PosesOfRigAbove(object);
    const VRInteractor& hand = *object.Get<VRInteractor>();
    const VRInput& buttons = *hand.vrInput;
    // That store's controllers only tell whether a key is down.
    const bool snaps = AppSettings::instance->currentStore == AppSettings::Store::Pico;
    const float pressure = snaps ? (buttons.TriggerPressed() || buttons.GripPressed() ? 1.0f : 0.0f)
                                 : buttons.GripPressure() + buttons.TriggerPressure();
    // Grip 0.3 and trigger 0.4 give a curl of 0.7; a sum above 1 is clamped by Press.
    poses->Press(hand.IsLeftHand(), hand.heldItem ? 1 : pressure, buttons.TriggerPressure());
    if (!steadying.empty() && !hand.heldItem)
        poses->ApplyPose(hand.IsLeftHand(), steadying);
}
