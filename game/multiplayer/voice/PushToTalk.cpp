/*
 * Sends each action of a hand where it belongs. Talking comes first, and an action that it takes
 * goes no further. Any other can push or release the map, and is then offered to the fly-by
 * camera, which reacts only if the settings allow it and a camera is set.
 */
#include "game/multiplayer/voice/PushToTalk.h"

#include "game/effects/cameras/CameraFlyByController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

void PushToTalk::Describe(ClassOf<PushToTalk>& it) {
    it.Field("actionName", &PushToTalk::actionName);
    it.Field("flycam", &PushToTalk::flycam);
    it.Method("InputReceived", &PushToTalk::InputReceived);
}

void PushToTalk::InputReceived(const std::string& action) {
    if (!AppSettings::instance || Talk(action))
        return;
    if (action == actionName || action == actionName + "Released")
        ZelvorPlayerController::instance->PushMap(action == actionName);
    SteerFlyBy(action);
}

bool PushToTalk::CanUsePushToTalk() const {
    constexpr float Reach = 0.3f;
    const Vector3 head = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    return Distance(transform.Position(), head) < Reach && !interactor->heldItem;
}

void PushToTalk::OnFirstFrame() {
    interactor = object.Get<VRInteractor>();
}

bool PushToTalk::Talk(const std::string& action) const {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // The secondary hand is asked for at each action, so a change of the main hand counts from the
    // next one on.
    if (!AppSettings::instance->pushToTalk || interactor != rig.SecondaryHand())
        return false;
    const bool begins = action == "ACTION" && CanUsePushToTalk();
    // Only the beginning depends on where the hand is; letting go closes the microphone anywhere.
    // A pull away from the head returns false and is left to the camera.
    if (!begins && action != "ACTIONReleased")
        return false;
    rig.MutePushTalkMic(!begins);
    return true;
}

void PushToTalk::SteerFlyBy(const std::string& action) const {
    if (!AppSettings::instance->flyCamEnabled || !flycam)
        return;
    if (action == actionName)
        flycam->ToggleFlyBy();
    else if (action == "ACTION")
        flycam->ToggleSpeed();
}
