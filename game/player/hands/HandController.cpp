#include "game/player/hands/HandController.h"

#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/hands/HandPoseController.h"

void HandController::OnLateFrame() {
    const Ref<HandPoseController> poses =
        object.GetAbove<ZelvorPlayerController>()->LocalAvatar->Get<HandPoseController>();
    if (!poses)
        return;
    const VRInteractor& hand = *object.Get<VRInteractor>();
    const float pressure = hand.vrInput->GripPressure() + hand.vrInput->TriggerPressure();
    poses->Curl(hand.IsLeftHand(), hand.heldItem || isSteadying || pressure > 0.5f);
}
