/*
 * Turns keys, mouse and stick into the heading, the walk and the eye height of the rig, once a
 * frame and in a fixed order. Panels come first, because whether the mouse aims or points depends
 * on them. Then the view turns, the feet move along the new heading, and the eyes take up what the
 * walk has left over. Sideways turns go to the whole rig, while pitch is kept in `rotationX` and
 * reaches only the camera. Enabling takes the camera and both hands away from tracking, and
 * disabling gives them back.
 */
#include "game/player/flat/FPSController.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/input/TrackedPart.h"
#include "engine/maths/Numbers.h"
#include "engine/panels/Canvas.h"
#include "engine/physics/CapsuleMover.h"
#include "engine/pointing/DeskPointer.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/effects/cameras/SmoothCameraChange.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/movement/RigTravel.h"

namespace {

/// What `lookSpeed` is multiplied with: for a pixel of the mouse, and for a second of a stick.
constexpr float MouseShare = 0.07f;
constexpr float StickShare = 60;
// The field of view at which turns keep their full size; at 30 the same motion turns half as far.
constexpr float UsualFieldOfView = 60;
/// Keeps the feet on ground that falls away.
constexpr float StandingSpeed = -2;
/// What is left of the pace of who carries a burden.
constexpr float BurdenedShare = 0.7f;

}  // namespace

void FPSController::Describe(ClassOf<FPSController>& it) {
    it.Field("walkingSpeed", &FPSController::walkingSpeed);
    it.Field("runningSpeed", &FPSController::runningSpeed);
    it.Field("jumpSpeed", &FPSController::jumpSpeed);
    it.Field("gravity", &FPSController::gravity);
    it.Field("lookSpeed", &FPSController::lookSpeed);
    it.Field("lookXLimit", &FPSController::lookXLimit);
    it.Field("eyeHeight", &FPSController::eyeHeight);
    it.Field("playerCamera", &FPSController::playerCamera);
    it.Field("rtsCamera", &FPSController::rtsCamera);
    it.Field("RtsFpsHud", &FPSController::RtsFpsHud);
    it.Field("RtsHud", &FPSController::RtsHud);
    it.Field("FpsHud", &FPSController::FpsHud);
    it.Field("hasUIinFront", &FPSController::hasUIinFront);
    it.Method("SetUIinFront", &FPSController::SetUIinFront);
    it.Method("SwapCameras", &FPSController::SwapCameras);
}

// Takes over the pitch the camera has at this moment, so that the first frame doesn't make the
// view jump.
void FPSController::OnEnabled() {
    rig = object.GetAbove<ZelvorPlayerController>();
    *active = *this;
    upwardSpeed = 0;
    LetTrack(false);
    // Straight up it may be a little more than 1.
    const float rise = std::clamp(playerCamera->transform.LocalRotation().Forward().y, -1.0f, 1.0f);
    // Pitch counts downwards: a camera that looks 30 degrees up gives a `rotationX` of -30.
    const float up = std::asin(rise) * ToDegrees;
    rotationX = std::clamp(-up, -lookXLimit, lookXLimit);
    playerCamera->transform.SetLocalPlace({0, eyeHeight, 0}, Quaternion::Euler(rotationX, 0, 0),
                                          Vector3::One);
    if (rig->climbingEnabled)
        rig->SetEditorClimber(false);
}

void FPSController::OnFrame() {
    FeelForPanels();
    if (input->Get("Hide displays").wentDown && !IsMouseFree())
        Freeze(!freezeMouse);
    FaceKiller();
    Look();
    Walk();
    PlaceEyes();
    ShowOwnBody(rtsCamera->IsOn(), true);
}

void FPSController::OnDisabled() {
    input->cursor = Input::Cursor::Free;
    // Another controller may have registered itself by now, and must stay registered.
    if (*active == Ref<FPSController>(*this))
        *active = nullptr;
    if (rig->object.IsDying())
        return;
    // Coming down runs through `SwapCameras`, which ends a freeze too. The check below is for a
    // freeze in the view through the eyes.
    ShowFromAbove(false);
    rtsCamera->object.Get<SmoothCameraChange>()->EnablePlayerCamera();
    if (freezeMouse)
        Freeze(false);
    ShowOwnBody(false, false);
    LetTrack(true);
}

void FPSController::LetTrack(bool may) const {
    for (const SceneObject* part :
         {&playerCamera->object, rig->leftHandAnchor.Get(), rig->rightHandAnchor.Get()})
        part->Get<TrackedPart>()->SetEnabled(may);
}

// ---- The mouse

bool FPSController::IsMouseFree() const {
    return hasUIinFront || isOnOwnPanel || rig->contextualUIOpen || IsFromAbove();
}

bool FPSController::PointsAhead() const {
    return !IsMouseFree() || (padPoints && !IsTakingBreak() && !IsFromAbove());
}

bool FPSController::ShowsNumbers() const {
    return !IsMouseFree() || IsFromAbove() || AppSettings::instance->isPaused;
}

Camera::Ray FPSController::AimRay() const {
    const Camera& view = rtsCamera->IsOn() ? *rtsCamera : *playerCamera;
    // A bound cursor has no place of its own that could aim, so the ray follows the middle of the
    // view.
    if (input->cursor == Input::Cursor::Bound)
        return {playerCamera->transform.Position(), playerCamera->transform.Forward()};
    return view.RayThrough(input->mouse.place);
}

void FPSController::FeelForPanels() {
    const Ref<Canvas> panel = playerCamera->object.Get<DeskPointer>()->Panel();
    // Only a panel that hangs in the world under this rig counts. One on the screen, or one of the
    // level, doesn't free the mouse here.
    isOnOwnPanel = panel && !panel->onScreen && panel->object.Root().Get() == &rig->object;
}

void FPSController::NotePad(Vector2 stick) {
    // While aiming, the device in use decides. Once the mouse is free, the last choice stands
    // until something moves, and the mouse wins if both do.
    if (!IsMouseFree())
        padPoints = input->InUse() == Input::Device::GamePad;
    else if (input->mouse.motion != Vector2())
        padPoints = false;
    else if (stick != Vector2())
        padPoints = true;
    const KeyState& button = input->Get(Key::RightLower);
    // Once set, this lasts until the button is up, even if the press has closed the menu.
    // Otherwise `Walk` would read the same press as a jump.
    padPresses = (padPresses && button.isHeld) || (rig->contextualUIOpen && button.wentDown);
}

void FPSController::Look() {
    const Vector2 stick{input->Get("Turn").value, input->Get("Look").value};
    NotePad(stick);
    const bool isDragging = hasUIinFront && !IsFromAbove() && input->Get(Key::MouseRight).isHeld;
    const bool isLooking = PointsAhead() || isDragging;
    // Chosen before the return below, so that the cursor is right also from above and while the
    // view is frozen.
    input->cursor = isLooking         ? Input::Cursor::Bound
                    : IsTakingBreak() ? Input::Cursor::Free
                                      : Input::Cursor::InWindow;
    if (freezeMouse || IsFromAbove())
        return;

    const float time = Game::Current()->clock.RealFrameTime();
    // The stick gives a rate and needs the time, the mouse a distance already covered. A full
    // stick for 0.02 s gives 1.2, which `lookSpeed` makes 2.4 degrees.
    Vector2 turn = stick * (StickShare * time);
    if (isLooking)
        turn += input->mouse.motion * (MouseShare * AppSettings::instance->mouseSpeed);
    // Through a scope the picture must not race.
    turn *= playerCamera->fieldOfView / UsualFieldOfView;
    rotationX = std::clamp(rotationX - turn.y * lookSpeed, -lookXLimit, lookXLimit);
    playerCamera->transform.SetLocalRotation(Quaternion::Euler(rotationX, 0, 0));
    if (turn.x != 0)
        rig->transform.TurnInWorld(turn.x * lookSpeed, rig->transform.Up());
}

bool FPSController::IsTakingBreak() const {
    const Ref<ContextualUIController> menu = rig->contextualUIController;
    return hasUIinFront || AppSettings::instance->isPaused ||
           (rig->contextualUIOpen && menu && menu->gamePanel && menu->gamePanel->IsActive());
}

void FPSController::Freeze(bool freeze) {
    freezeMouse = freeze;
    RtsFpsHud->SetActive(!freeze);
    if (rig->HUD)
        rig->HUD->object.SetActive(!freeze);
}

void FPSController::FaceKiller() {
    constexpr float TurningSeconds = 1.5f, Rate = 5, Breast = 1, Beside = 1;
    // Back to 0 as soon as the player lives or may move, so each fall gets its own second and a
    // half.
    secondsFallen = rig->IsDead() && !rig->movementEnabled ? secondsFallen + FrameTime() : 0;
    // From then on the mouse has the view for itself.
    if (secondsFallen == 0 || secondsFallen > TurningSeconds || IsFromAbove())
        return;
    const Vector3 ahead = rig->transform.Forward();
    Vector3 way =
        rig->myCharacter->LastHitByPosition + Vector3::Up * Breast - playerCamera->transform.Position();
    // With the killer less than a metre away along the ground, the direction would be arbitrary.
    // Looking level ahead replaces it.
    if (way.Flat().Length() < Beside)
        way = ahead;
    // The same share of what is left goes in any equal time, whatever the frame rate: about a
    // tenth in 0.02 s.
    const float share = 1 - std::exp(-Rate * FrameTime());
    // Only the number changes here; `Look`, which runs next, clamps it and turns the camera.
    rotationX += (-std::asin(way.Normalized().y) * ToDegrees - rotationX) * share;
    rig->transform.TurnInWorld(SignedAngle(ahead, way.Flat(), Vector3::Up) * share, Vector3::Up);
}

// ---- The two views

void FPSController::ShowFromAbove(bool show) {
    if (show != IsFromAbove())
        SwapCameras();
}

void FPSController::SwapCameras() {
    const bool rises = !IsFromAbove();
    // What is hidden with the displays also selects.
    if (freezeMouse)
        Freeze(false);
    // Set before the menu opens or closes, so that whoever asks `IsFromAbove` meanwhile hears of
    // the new view.
    currentCameraMode = rises ? cameraMode::RTS : cameraMode::FPS;
    if (!rises)
        rig->CloseContextualUI(true);
    else if (!rig->HoldsMultitool())
        rig->OpenContextualUI(true, true);
    else if (!rig->prevItem)
        rig->prevItem = rig->MainHand()->heldItem;

    FpsHud->SetActive(!rises);
    if (RtsHud)
        RtsHud->SetActive(rises);
    // Undoes how far the keys of a fallen player have moved this view in `Walk`.
    if (rises)
        rtsCamera->object.Parent()->transform.SetLocalPosition({});
    rtsCamera->object.Get<SmoothCameraChange>()->SmoothChange();
}

void FPSController::ShowOwnBody(bool head, bool isFlat) const {
    if (head)
        rig->Looks()->ShowHead();
    else
        rig->Looks()->HideHead();
    rig->LocalAvatar->Get<LocomotionAvatarController>()->isFps = isFlat;
}

// ---- The feet

Vector3 FPSController::WantedVelocity() const {
    const Vector3 way{input->Get("Horizontal").value, 0, input->Get("Vertical").value};
    const float speed =
        (input->Get("Run").isHeld ? runningSpeed : walkingSpeed) * (rig->slowedDown ? BurdenedShare : 1);
    // Shortens only what is longer than 1. Two keys at once give a length of 1.41 and still 7.5
    // m/s, while a stick pushed halfway gives 3.75.
    return rig->transform.DirectionToWorld(way) * (speed / std::max(1.0f, way.Length()));
}

void FPSController::Walk() {
    // Something else moves the rig now. An old falling speed must not be waiting when walking
    // resumes.
    if (rig->isOnVehicle || rig->isJumping) {
        upwardSpeed = 0;
        return;
    }
    // The fallen lie still, and the keys move their view.
    if (Transform& perch = rtsCamera->object.Parent()->transform;
        IsFromAbove() && !rig->movementEnabled && rig->IsDead())
        perch.SetPosition(perch.Position() + WantedVelocity() * (2 * FrameTime()));

    const Ref<CapsuleMover> mover = rig->object.Get<CapsuleMover>();
    // A quick tap is over before it is read.
    const bool jumps = !padPresses && (input->Get("Jump").isHeld || input->Get("Jump").wentDown);
    const bool canMove =
        rig->movementEnabled && rig->translationEnabled && !RigTravel::IsBehindLoadingScreen();
    // Who may not move still falls. A jump starts at 8 m/s and loses 20 each second, so it peaks
    // after 0.4 s at about 1.6 m.
    if (!mover->IsGrounded())
        upwardSpeed -= gravity * FrameTime();
    else if (canMove && !hasUIinFront && jumps)
        upwardSpeed = jumpSpeed;
    else
        upwardSpeed = StandingSpeed;
    // Asked before the move and again after it: only a rise from ground to ground is a step, not a
    // jump or a landing.
    const bool wasGrounded = mover->IsGrounded();
    const float before = rig->transform.Position().y;
    mover->Move(((canMove ? WantedVelocity() : Vector3::Zero) + Vector3::Up * upwardSpeed) * FrameTime());
    FeelSteps(wasGrounded && mover->IsGrounded() ? rig->transform.Position().y - before : 0);
}

// Splits a rise into what the slope explains and a sudden rest, which `PlaceEyes` takes off the
// eye height. On level ground a step of 0.3 m goes wholly into `stepLeft`, so the eyes stay where
// they were and then catch up.
void FPSController::FeelSteps(float rise) {
    constexpr float HighestStep = 0.5f, Acceleration = 120;
    if (FrameTime() <= 0)
        return;
    // A slope lifts evenly, a step at once.
    const float evenly = climbingSpeed * rise > 0 ? climbingSpeed * FrameTime() : 0;
    if (std::abs(rise) > std::abs(evenly))
        stepLeft = std::clamp(stepLeft + rise - evenly, -HighestStep, HighestStep);
    const float most = Acceleration * FrameTime();
    // The limit tells slopes from steps. At 0.02 s it allows a change of 2.4 m/s, so a slope is
    // learned within a few frames, while a step of 0.3 m, which looks like 15 m/s, hardly counts.
    climbingSpeed += std::clamp(rise / FrameTime() - climbingSpeed, -most, most);
}

void FPSController::PlaceEyes() {
    constexpr float FallenEyes = 0.6f, SinkingSpeed = 2.5f, StepSeconds = 0.1f;
    // About a third of a step is left after a tenth of a second.
    stepLeft *= std::exp(-FrameTime() / StepSeconds);
    const bool lies = rig->IsDead() && !rig->movementEnabled;
    // Sinks from wherever the eyes are now: from 1.7 m down to 0.6 m in 0.44 s.
    const float sunk =
        std::max(playerCamera->transform.LocalPosition().y - SinkingSpeed * FrameTime(), FallenEyes);
    // Written anew each frame, which also clears the lean that `FlatGunner::Aim` adds to this
    // position. Without that, the lean would pile up.
    playerCamera->transform.SetLocalPosition({0, lies ? sunk : eyeHeight - stepLeft, 0});
}
