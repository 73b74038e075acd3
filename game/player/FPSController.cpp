/*
 * Moves the rig of a player at a screen: each frame it turns the view, walks along the new heading
 * and then places the eyes and hands. The turn to the side is kept in the rig's own transform, the
 * tilt only in `rotationX`, which reaches just the eyes and hands, so looking up never tilts the
 * walk. While this is enabled, tracking of those three anchors is off, since both would write
 * their places; disabling gives them back and frees the cursor.
 */
#include "game/player/FPSController.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/input/TrackedPart.h"
#include "engine/physics/CapsuleMover.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// What `lookSpeed` is multiplied with: for a pixel of the mouse, and for a second of a stick.
constexpr float MouseShare = 0.07f;
// With the default `lookSpeed` of 2, a stick at 1 turns 120 degrees in a second, and a pixel of
// the mouse 0.14 degrees.
constexpr float StickShare = 60;
/// Keeps the feet on ground that falls away.
constexpr float StandingSpeed = -2;
/// Hands follow the eyes up and down only in part, as arms do.
constexpr float HandsFollow = 0.5f;

}  // namespace

void FPSController::Describe(ClassOf<FPSController>& it) {
    it.Field("walkingSpeed", &FPSController::walkingSpeed);
    it.Field("runningSpeed", &FPSController::runningSpeed);
    it.Field("jumpSpeed", &FPSController::jumpSpeed);
    it.Field("gravity", &FPSController::gravity);
    it.Field("lookSpeed", &FPSController::lookSpeed);
    it.Field("lookXLimit", &FPSController::lookXLimit);
    it.Field("eyeHeight", &FPSController::eyeHeight);
    it.Field("handPlace", &FPSController::handPlace);
    it.Field("crosshair", &FPSController::crosshair);
    it.Field("hasUIinFront", &FPSController::hasUIinFront);
    it.Method("SetUIinFront", &FPSController::SetUIinFront);
}

void FPSController::OnEnabled() {
    rig = object.GetAbove<ZelvorPlayerController>();
    // A fall from before must not go on. `rotationX` is kept, so the view comes back with its old
    // tilt.
    upwardSpeed = 0;
    LetTrack(false);
    PlaceHeadAndHands();
}

void FPSController::OnFrame() {
    Look();
    Walk();
    PlaceHeadAndHands();
}

void FPSController::OnDisabled() {
    input->cursor = Input::Cursor::Free;
    LetTrack(true);
}

void FPSController::LetTrack(bool may) const {
    for (const Ref<SceneObject>& anchor : {rig->centerEyeAnchor, rig->leftHandAnchor, rig->rightHandAnchor})
        anchor->Get<TrackedPart>()->SetEnabled(may);
}

void FPSController::Look() {
    const bool isLooking = !hasUIinFront || input->Get(Key::MouseRight).isHeld;
    input->cursor = isLooking ? Input::Cursor::Bound : Input::Cursor::Free;
    if (crosshair)
        crosshair->SetActive(!hasUIinFront);

    const float time = Game::Current()->clock.RealFrameTime();
    // A stick tells a speed and needs the time of the frame; the mouse tells a way already gone
    // and does not. The stick turns the view even with panels in front.
    Vector2 turn = Vector2{input->Get("Turn").value, input->Get("Look").value} * (StickShare * time);
    if (isLooking)
        turn += input->mouse.motion * MouseShare;
    // At a tilt of 44, a `turn.y` of -2 would lead to 48 by the default speed, and stops at 45.
    rotationX = std::clamp(rotationX - turn.y * lookSpeed, -lookXLimit, lookXLimit);
    if (turn.x != 0)
        rig->transform.TurnInWorld(turn.x * lookSpeed, Vector3::Up);
}

void FPSController::Walk() {
    const Ref<CapsuleMover> mover = rig->object.Get<CapsuleMover>();
    // Without leave to move there is no falling either, and `upwardSpeed` waits unchanged.
    if (!rig->movementEnabled)
        return;
    // The speed adds up only in the air. On the ground it is set afresh each frame, so a held jump
    // key jumps again at every landing.
    if (!mover->IsGrounded())
        upwardSpeed -= gravity * FrameTime();
    else if (!hasUIinFront && input->Get("Jump").isHeld)
        upwardSpeed = jumpSpeed;
    else
        upwardSpeed = StandingSpeed;

    const Vector3 way{input->Get("Horizontal").value, 0, input->Get("Vertical").value};
    const float speed = input->Get("Run").isHeld ? runningSpeed : walkingSpeed;
    // Only ways longer than 1 are shortened: two keys at once give (1, 0, 1), no faster than one,
    // while a stick at 0.5 still walks at half speed.
    const Vector3 walk = rig->transform.DirectionToWorld(way) * (speed / std::max(1.0f, way.Length()));
    mover->Move((walk + Vector3::Up * upwardSpeed) * FrameTime());
}

void FPSController::PlaceHeadAndHands() const {
    const Vector3 eyes{0, eyeHeight, 0};
    rig->centerEyeAnchor->transform.SetLocalPlace(eyes, Quaternion::Euler(rotationX, 0, 0), Vector3::One);
    // The hands swing about the eyes: with the eyes tilted by 40 degrees they go round by 20.
    const Quaternion arms = Quaternion::Euler(rotationX * HandsFollow, 0, 0);
    const Vector3 mirrored{-handPlace.x, handPlace.y, handPlace.z};
    rig->leftHandAnchor->transform.SetLocalPlace(eyes + arms * mirrored, arms, Vector3::One);
    rig->rightHandAnchor->transform.SetLocalPlace(eyes + arms * handPlace, arms, Vector3::One);
}
