/*
 * Swaps the player's own view for a second camera that stands outside. `ActivateFlyBy` switches
 * the two cameras, the replica hands and the head together; after that each late frame moves the
 * object, either behind the player or along a direction at `speed`, and then copies the hands.
 * While following, `FollowGrips` changes `back` and `height`, which take effect in the next frame.
 */
#include "game/effects/cameras/CameraFlyByController.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/scenery/Camera.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarVisualStatus.h"

namespace {

// A replica stands to its parent as the real hand does to its own, wherever the two parents are.
void CopyLocalPlace(const SceneObject& from, SceneObject& to) {
    to.transform.SetLocalPlace(from.transform.LocalPosition(), from.transform.LocalRotation(), Vector3::One);
}

}  // namespace

void CameraFlyByController::Describe(ClassOf<CameraFlyByController>& it) {
    it.Field("FlybyCamera", &CameraFlyByController::FlybyCamera);
    it.Field("leftHandReplica", &CameraFlyByController::leftHandReplica);
    it.Field("rightHandReplica", &CameraFlyByController::rightHandReplica);
    it.Field("followCharacter", &CameraFlyByController::followCharacter);
    it.Field("back", &CameraFlyByController::back);
    it.Field("height", &CameraFlyByController::height);
    it.Method("ToggleFlyBy", &CameraFlyByController::ToggleFlyBy);
    it.Method("ToggleFixedPath", &CameraFlyByController::ToggleFixedPath);
    it.Method("ToggleFollowCharacter", &CameraFlyByController::ToggleFollowCharacter);
}

void CameraFlyByController::ActivateFlyBy(bool active) {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    FlyByActive = active;
    if (active) {
        // It must not be carried along while it drifts.
        object.SetParent(nullptr);
        PositionCameraBehindCharacter(true);
    }
    // From outside the player is seen with a head; a giant keeps it also when the view goes back
    // to the eyes.
    if (active || rig.IsGiant())
        rig.Looks()->ShowHead();
    else
        rig.Looks()->HideHead();
    for (const Ref<SceneObject>& part : {FlybyCamera, leftHandReplica, rightHandReplica})
        part->SetActive(active);
    rig.centerEyeAnchor->GetAbove<Camera>()->SetEnabled(!active);
}

void CameraFlyByController::ToggleSpeed() {
    constexpr float Slow = 0.05f, Fast = 0.15f;
    if (followCharacter)
        return;
    // Leaving the fast speed ends a round, so the steering changes just as the drift stops.
    if (speed == Fast)
        ToggleFixedPath();
    // From 0 to 0.05 to 0.15 and back to 0; at 90 frames a second these are 4.5 and 13.5 metres a
    // second.
    speed = speed == 0 ? Slow : speed == Slow ? Fast : 0;
}

void CameraFlyByController::OnLateFrame() {
    // A flat screen has its own use for the key, and its own view from above.
    const bool isAllowed = AppSettings::instance->flyCamEnabled && !AppSettings::instance->FPSMode;
    // When the camera stops being allowed during a flight, this ends the flight at once, without
    // the key.
    if (isAllowed ? input->Get("View from above").wentDown : FlyByActive)
        ToggleFlyBy();
    if (!FlyByActive)
        return;

    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (followCharacter) {
        PositionCameraBehindCharacter(rig.contextualUIOpen);
        FollowGrips();
    } else {
        const Vector3 way = (FixedPath ? rig.rightHandAnchor : FlybyCamera)->transform.Forward();
        transform.SetPosition(transform.Position() +
                              way * (speed * AppSettings::FullFrameRate * FrameTime()));
    }
    CopyLocalPlace(*rig.leftHandAnchor, *leftHandReplica);
    CopyLocalPlace(*rig.rightHandAnchor, *rightHandReplica);
}

// With the defaults the place is 8 m behind and 3 m up; an open menu leaves out both `back` and
// `height`.
Vector3 CameraFlyByController::CalculateFollowVector(bool contextualOpen) const {
    const Vector3 behind = -ZelvorPlayerController::instance->transform.Forward().Flat();
    return contextualOpen ? behind : behind * back + Vector3::Up * height;
}

void CameraFlyByController::PositionCameraBehindCharacter(bool contextualOpen) {
    constexpr float FarthestGlide = 50, GlideSpeed = 50;
    const Transform& rig = ZelvorPlayerController::instance->transform;
    // Both pairs of eyes stand alike on their floors, so floor follows floor.
    const Vector3 floor = ZelvorPlayerController::instance->trackingSpaceRoot->transform.Position();
    const Vector3 target = floor + CalculateFollowVector(contextualOpen);
    // Beyond 50 m it is set down at the target instead of gliding there.
    const bool isFar = Distance(transform.Position(), floor) > FarthestGlide;
    transform.SetPlace(isFar ? target : MoveToward(transform.Position(), target, GlideSpeed * FrameTime()),
                       rig.Rotation());
}

void CameraFlyByController::FollowGrips() {
    // Hands so far apart, and one so far above the head, mean the most.
    constexpr float FullSpan = 1.5f, FullLift = 0.4f, Most = 8, Lowest = -1;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!rig.LeftHand->vrInput->GripPressed() || !rig.RightHand->vrInput->GripPressed())
        return;
    const Vector3 right = rig.rightHandAnchor->transform.Position();
    // Hands 0.75 m apart give 0.75 / 1.5 * 8 = 4 m. Nothing bounds this one: a wider span goes
    // past 8.
    back = Distance(right, rig.leftHandAnchor->transform.Position()) / FullSpan * Most;
    // A right hand 0.2 m above the eyes gives 4 m, and the lower bound of -1 is reached 0.05 m
    // below them.
    height =
        std::clamp((right.y - rig.centerEyeAnchor->transform.Position().y) / FullLift * Most, Lowest, Most);
}
