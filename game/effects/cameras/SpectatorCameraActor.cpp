/*
 * Drives an onlooker's camera that sees through the player's eyes, from behind the body, or from a
 * dolly. Each late frame reads the keys, sets the hud and the head, and then lets one of
 * `FollowWithDolly`, `PositionCameraBehindCharacter` or `FollowEyes` do the moving. The steps
 * share `spectatorActive` and `currentPosition`; `ActivateCamera` writes the first and applies the
 * second.
 */
#include "game/effects/cameras/SpectatorCameraActor.h"

#include "engine/Game.h"
#include "engine/animation/TrackedBody.h"
#include "engine/input/Input.h"
#include "engine/scenery/Camera.h"
#include "game/effects/cameras/DollyCamera.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/RigTravel.h"

namespace {

/// Then nothing may lag behind.
bool IsCarriedAlong(const ZelvorPlayerController& rig) {
    return rig.isJumping || rig.isOnVehicle;
}

// Keeps only the turn about the vertical axis, so a nod of the head does not tilt what follows it.
Quaternion HeadingOf(const SceneObject& object) {
    return Quaternion::Euler(0, object.transform.Rotation().ToEuler().y, 0);
}

}  // namespace

void SpectatorCameraActor::Describe(ClassOf<SpectatorCameraActor>& it) {
    it.Field("cameraComponent", &SpectatorCameraActor::cameraComponent);
    it.Field("cam", &SpectatorCameraActor::cam);
    it.Field("hud", &SpectatorCameraActor::hud);
    it.Field("positionLerp", &SpectatorCameraActor::positionLerp);
    it.Field("thirdPosLerp", &SpectatorCameraActor::thirdPosLerp);
    it.Field("FOVfps", &SpectatorCameraActor::FOVfps);
    it.Field("FOVrd", &SpectatorCameraActor::FOVrd);
    it.Field("back", &SpectatorCameraActor::back);
    it.Field("height", &SpectatorCameraActor::height);
    it.Field("cam3rdViewRotation", &SpectatorCameraActor::cam3rdViewRotation);
    it.Field("moveDollyPath", &SpectatorCameraActor::moveDollyPath);
    it.Method("ActivateCamera", &SpectatorCameraActor::ActivateCamera);
    it.Method("ActivateAndControlDollyCam", &SpectatorCameraActor::ActivateAndControlDollyCam);
    it.Method("MoveDollyCamToNextPosition", &SpectatorCameraActor::MoveDollyCamToNextPosition);
    it.Method("MoveDollyCamToPosition", &SpectatorCameraActor::MoveDollyCamToPosition);
}

void SpectatorCameraActor::OnFirstFrame() {
    if (AppSettings::instance->SpectatorCameraEnabled)
        ActivateCamera(true);
}

void SpectatorCameraActor::ActivateCamera(bool active) {
    // The setting is written along with the state, and `OnFirstFrame` reads it to decide whether
    // to start with the camera on.
    spectatorActive = AppSettings::instance->SpectatorCameraEnabled = active;
    if (const Ref<FPSController> flat = *FPSController::active)
        flat->RtsFpsHud->SetActive(!active);
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    if (moveDollyPath)
        transform.SetPlace(eyes.Position(), eyes.Rotation());
    cameraComponent->object.SetActive(active);
    // Comes after the camera's object is switched, because `ShowHead`, called from here, asks
    // whether that camera is on.
    SetSpectatorPosition(currentPosition);
}

void SpectatorCameraActor::SetSpectatorPosition(SpectatorPosition position) {
    currentPosition = position;
    cam->SetEnabled(position == SpectatorPosition::DollyCam);
    ShowHead();
}

// True for the chosen view from behind, and for a giant in any view but the dolly's.
bool SpectatorCameraActor::IsBehind() const {
    return currentPosition == SpectatorPosition::ThirdPerson ||
           (currentPosition != SpectatorPosition::DollyCam && ZelvorPlayerController::instance->IsGiant());
}

void SpectatorCameraActor::ShowHead() const {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const bool isOutside = IsBehind() || currentPosition == SpectatorPosition::DollyCam;
    const Ref<AvatarVisualStatus> looks = rig.Looks();
    if (!looks)
        return;
    // A giant's head is shown whatever the view. Otherwise onlookers see the head only while an
    // outside view is on.
    if (rig.IsGiant())
        looks->ShowHead();
    else if (isOutside && cameraComponent->IsOn())
        looks->ShowHeadToOnlookers();
    else
        looks->HideHead();
}

void SpectatorCameraActor::OnLateFrame() {
    ReadKeys();
    const AppSettings& settings = *AppSettings::instance;
    // Stands before the early return, so that the hud also goes away once the spectator is
    // switched off.
    hud->SetActive(spectatorActive && settings.ShowSpectatorHUD && !settings.FPSMode &&
                   currentPosition != SpectatorPosition::DollyCam &&
                   ZelvorPlayerController::instance->myCharacter);
    if (!spectatorActive)
        return;
    // In each frame: keys hide it from the player's own eyes, and a giant comes and goes.
    ShowHead();
    if (currentPosition == SpectatorPosition::DollyCam)
        return FollowWithDolly();
    const bool isBehind = IsBehind();
    cameraComponent->fieldOfView = isBehind ? FOVrd : FOVfps;
    cameraComponent->transform.SetLocalPlace({}, Quaternion::Euler(isBehind ? cam3rdViewRotation : Vector3{}),
                                             Vector3::One);
    if (isBehind)
        PositionCameraBehindCharacter();
    else
        FollowEyes();
}

void SpectatorCameraActor::ReadKeys() {
    if (input->Get(Key::Digit0).wentDown) {
        // A second press while this view is on switches the spectator off; otherwise the press
        // leads to this view. The position must be set before `ActivateCamera`, which applies it.
        const bool isBehind = spectatorActive && currentPosition == SpectatorPosition::ThirdPerson;
        currentPosition = SpectatorPosition::ThirdPerson;
        ActivateCamera(!isBehind);
    }
    // At a flat screen the key otherwise takes a picture.
    if (input->Get(Key::K).wentDown && (spectatorActive || !AppSettings::instance->FPSMode))
        ActivateAndControlDollyCam();
    if (input->Get(Key::J).wentDown) {
        autoMoveCam = !autoMoveCam;
        // Leaves 5 of the 30 seconds in `FollowWithDolly`, so the first automatic step comes soon
        // after the key.
        timeToMoveCam = 25;
    }
}

void SpectatorCameraActor::FollowEyes() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Transform& eyes = rig.centerEyeAnchor->transform;
    // In a pause the player still looks around.
    const float seconds = Game::Current()->clock.RealFrameTime();
    // Each blend closes a share of the gap, so the camera trails the eyes. A share of 1 puts it
    // right on them while the rig is carried, but the turn stays smoothed even then.
    transform.SetPlace(
        Blend(transform.Position(), eyes.Position(), IsCarriedAlong(rig) ? 1 : seconds * positionLerp),
        Blend(transform.Rotation(), eyes.Rotation(),
              seconds * AppSettings::instance->spectatorCamRotationLerp));
}

void SpectatorCameraActor::PositionCameraBehindCharacter() {
    constexpr float FarthestGlide = 50, TurnRate = 8;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // A giant has left its body behind.
    const Vector3 feet = rig.IsGiant() ? rig.LocalAvatar->transform.Position() : RigTravel::Feet(rig);
    const Quaternion gaze =
        rig.IsGiant() ? rig.LocalAvatar->Get<TrackedBody>()->Facing() : HeadingOf(*rig.centerEyeAnchor);
    // At 80 frames a second each frame takes 8 / 80, a tenth of the turn that is left.
    const Quaternion heading =
        Blend(transform.Rotation(), gaze, IsCarriedAlong(rig) ? 1 : FrameTime() * TurnRate);
    // Built on the smoothed heading and not on the gaze, so the camera swings round the body in
    // step with its own turn.
    const Vector3 target = feet - heading.Forward().Flat() * back + Vector3::Up * height;
    const bool jumps = IsCarriedAlong(rig) || Distance(transform.Position(), feet) > FarthestGlide;
    transform.SetPlace(jumps ? target : MoveToward(transform.Position(), target, thirdPosLerp * FrameTime()),
                       heading);
}

// ---- The dolly

void SpectatorCameraActor::ActivateAndControlDollyCam() {
    currentPosition = SpectatorPosition::DollyCam;
    AppSettings::instance->SpectatorCamPlayersBarsEnabled = false;
    ActivateCamera(true);
    cam->lookAt = ZelvorPlayerController::instance->object;
    // Must follow `ActivateCamera`, since some steps switch the camera's object off again.
    MoveDollyCamToNextPosition();
}

void SpectatorCameraActor::FollowWithDolly() {
    constexpr float StepSeconds = 30;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (moveDollyPath)
        transform.SetPlace(rig.transform.Position(), HeadingOf(rig.object));
    if (!autoMoveCam || (timeToMoveCam += FrameTime()) < StepSeconds)
        return;
    timeToMoveCam = 0;
    MoveDollyCamToNextPosition();
}

void SpectatorCameraActor::MoveDollyCamToNextPosition() {
    // Eight steps, there and back. The fourth and the eighth repeat a waypoint with the camera's
    // object switched off, and then the count wraps to 0. On a shorter path `PointAt` clamps the
    // number to the last waypoint.
    constexpr int Waypoints[] = {0, 3, 6, 6, 6, 3, 0, 0};
    MoveDollyCamToPosition(Waypoints[camStep]);
    cameraComponent->object.SetActive(camStep % 4 != 3);
    ShowHead();
    camStep = (camStep + 1) % int(std::size(Waypoints));
}

// Sets only the goal; the dolly glides there in its own late frames.
void SpectatorCameraActor::MoveDollyCamToPosition(int index) {
    cam->pathPosition = float(index);
}
