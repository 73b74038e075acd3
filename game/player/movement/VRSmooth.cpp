/*
 * Reads the stick of one hand each frame and makes of it either a walk of the rig or a turn about
 * the head, as moveSetup says. OnFrame first rules out the flat screen, loading, a running dash
 * and a rig that may not move, then calls Turn or Move. Walking goes through RigTravel, while a
 * giant floats. Both halves share underWay, the time since the push began, from which Ease makes a
 * soft start. The rig's Agent is switched on and off with the component.
 */
#include "game/player/movement/VRSmooth.h"

#include <algorithm>
#include <cmath>

#include "engine/log/Log.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/sound/Sounds.h"
#include "game/effects/cameras/CameraFlyByController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/movement/VRLocomotionSwitcher.h"

namespace {

constexpr float StickDeadZone = 0.08f;
/// A stick counts as back in the middle, and a pad as pressed at its side.
constexpr float StickAtRest = 0.06f, PadSide = 0.6f;
/// One that has scrolled a list walks again when it has been let go so far.
constexpr float StickReleased = 0.3f;
/// Further forward than this, a stick that also teleports doesn't turn.
constexpr float StickAiming = 0.3f;
constexpr float SlowedShare = 0.7f, RunningShare = 1.3f;
/// In degrees a second for each of `turnAngle`, over the root of `turnSpeed`: the choices of the settings lie
/// between 60 and 170.
constexpr float TurnRate = 3;
// So far short of its limit the giant sees the grid, and is stopped.
constexpr float GridMargin = 20, StopMargin = 7;

}  // namespace

void VRSmooth::Describe(ClassOf<VRSmooth>& it) {
    it.Field("moveSetup", &VRSmooth::moveSetup);
    it.Field("turnSetup", &VRSmooth::turnSetup);
    it.Field("initialRunSpeed", &VRSmooth::initialRunSpeed);
    it.Field("snapAngle", &VRSmooth::snapAngle);
    it.Field("turnAngle", &VRSmooth::turnAngle);
    it.Field("turnSpeed", &VRSmooth::turnSpeed);
    it.Field("turnSound", &VRSmooth::turnSound);
}

void VRSmooth::OnEnabled() {
    hand = object.Get<VRInteractor>();
    if (!hand)
        return LogError(Path() + ": VRSmooth requires the VRInteractor script");
    rig = object.GetAbove<ZelvorPlayerController>();
    if (!rig)
        return;
    // The Agent is added if the rig has none. With both flags off it leaves the rig's place and
    // heading to the code here.
    const Ref<Agent> agent = rig->object.Get<Agent>() ? rig->object.Get<Agent>() : rig->object.Add<Agent>();
    agent->movesObject = agent->turnsObject = false;
    agent->SetEnabled(true);
}

void VRSmooth::OnDisabled() {
    if (const Ref<Agent> agent = rig ? rig->object.Get<Agent>() : nullptr)
        agent->SetEnabled(false);
}

// Once a frame and not in physics steps, of which a frame has sometimes one and sometimes two.
void VRSmooth::OnFrame() {
    if (!rig || !rig->movementEnabled || !AppSettings::instance || AppSettings::instance->FPSMode)
        return;
    if (RigTravel::IsBehindLoadingScreen())
        return;
    if (const Ref<ArcTeleporter> teleporter = RigTravel::TeleporterOf(*rig);
        teleporter && teleporter->dashActive)
        return;
    if (moveSetup == MoveSetup::TURN)
        Turn();
    else if (!rig->isJumping && !rig->failedLanding && rig->translationEnabled && MaySlide())
        Move();
}

// ---- Walking

bool VRSmooth::MaySlide() const {
    return !RigTravel::Teleports() || object.Get<VRLocomotionSwitcher>();
}

void VRSmooth::Move() {
    const AppSettings& settings = *AppSettings::instance;
    const Vector2 stick = hand->vrInput->PadPosition();
    const auto felt = [](float lean) { return std::abs(lean) < StickDeadZone ? 0 : lean; };
    const Vector3 lean{felt(stick.x), 0, felt(stick.y)};
    if (lean == Vector3::Zero) {
        // Letting go ends the walk: the next push eases in from nothing, its time against an edge
        // counts anew, and a stick taken by a list is free again.
        underWay = heldUp = 0;
        isStickTaken = false;
        return;
    }
    // A worn stick never comes back to the very middle while the thumb is on it.
    if (stick.Length() < StickReleased)
        isStickTaken = false;
    // A walk goes on past a list, and nobody sets off because one has closed.
    isStickTaken |= underWay == 0 && IsStickBusy();
    if (isStickTaken)
        return;

    const bool runs = hand->vrInput->PadPressed() || settings.alwaysRun;
    // Being slowed wins over running. From 20, a run gives 26, and so 26 * 26 * 0.01 = 6.76 m a
    // second; a slowed step gives 14 and 1.96. A stick pushed halfway halves that.
    runSpeed = initialRunSpeed * (rig->slowedDown ? SlowedShare : runs ? RunningShare : 1);
    const Transform& leader = settings.controllerForward ? transform : rig->centerEyeAnchor->transform;
    const Vector3 velocity = leader.DirectionToWorld(lean).Flat() * (runSpeed * runSpeed * 0.01f * Ease());
    if (rig->climbingEnabled)
        return Float(velocity);
    Walk(velocity * FrameTime());
}

void VRSmooth::Walk(Vector3 way) {
    constexpr float Deliberate = 0.6f;
    // A frame that gets somewhere sets the time back to 0, so only 0.6 s of pushing without a
    // break steps off. Clearing it then makes the next try wait as long again.
    heldUp = RigTravel::Walk(*rig, way) ? 0 : heldUp + FrameTime();
    if (heldUp < Deliberate)
        return;
    heldUp = 0;
    if (const Ref<JetPack> jetPack = rig->object.Get<JetPack>())
        jetPack->StepOff(way);
}

// Advances underWay as well as reading it, so it may be called only once a frame. With soft starts
// the share is 0.5 after 0.25 s and 1 from 0.5 s on. Without them it is 1 at once, but the time
// still runs, as Move's list check needs it.
float VRSmooth::Ease() {
    constexpr float SoftSeconds = 0.5f;
    underWay += FrameTime();
    return RigTravel::StartsSoftly() ? Clamp01(underWay / SoftSeconds) : 1;
}

void VRSmooth::Float(Vector3 velocity) {
    const Vector3 home = RigTravel::WayToBody(*rig);
    // With a limit of 100, the grid shows beyond 80 and the stop comes beyond 93. There a negative
    // dot product tells a step that leads away from the body, and only that is refused, so the way
    // back stays open.
    const float room = RigTravel::TacticalViewLimit() - home.Length();
    rig->ToggleMovementLimitGrid(room < GridMargin);
    if (room < StopMargin && Dot(velocity, home) < 0)
        return;
    const float share =
        AppSettings::instance->tacticalViewSpeed * std::min(rig->transform.LocalScale().x, 1.0f);
    rig->transform.SetPosition(rig->transform.Position() + velocity * (share * FrameTime()));
}

void VRSmooth::BladeMove(Vector3 moveDir) {
    if (rig && MaySlide())
        RigTravel::Walk(*rig, moveDir * (runSpeed * 2 * FrameTime()));
}

// ---- Turning

void VRSmooth::Turn() {
    if (!rig->rotationEnabled || StickTurnsPreview())
        return;
    FollowTurnStick();
    // With the defaults this is 2 * 3 / 0.05 = 120 degrees a second, once Ease has reached 1.
    if (rotating && turnSetup == TurnSetup::CONTINUOUS)
        TurnAboutHead((leftRotate ? -1 : 1) * turnAngle * TurnRate / std::sqrt(turnSpeed) * Ease() *
                      FrameTime());
}

void VRSmooth::FollowTurnStick() {
    const AppSettings& settings = *AppSettings::instance;
    const VRInput& controller = *hand->vrInput;
    const Vector2 stick = controller.PadPosition();
    const bool isPad = controller.hmdType() == VRInput::HMDType::VIVE;
    if (isPad && !controller.PadPressed()) {
        rotating = false;
        return;
    }
    if (!isPad && ArcTeleporter::AimsByStick() && stick.y > StickAiming)
        return;
    const float threshold = isPad ? PadSide : settings.snapTurnTriggerThreshold;
    // A snap is armed again only when the stick is back within StickAtRest, or one trembling at
    // the threshold would snap again and again. A continuous turn ends as soon as the stick falls
    // below the threshold.
    if (!isPad && std::abs(stick.x) < (turnSetup == TurnSetup::SNAP ? StickAtRest : threshold))
        rotating = false;

    const bool left = stick.x < 0;
    // Pushing on to the same side starts nothing new, but a stick thrown across to the other side
    // turns at once, without a rest in the middle.
    if (std::abs(stick.x) <= threshold || (rotating && leftRotate == left))
        return;
    if (turnSetup == TurnSetup::CONTINUOUS) {
        StartRotate(left);
    } else if (turnSetup == TurnSetup::SNAP) {
        SnapRotate(left);
        rotating = true;
        leftRotate = left;
    }
}

void VRSmooth::SnapRotate(bool left) {
    const float degrees = left ? -snapAngle : snapAngle;
    TurnAboutHead(degrees);
    rig->OnSnapTurnCompleted();
    const Ref<CameraFlyByController> flycam =
        AppSettings::instance->GodMode ? FindFirst<CameraFlyByController>() : nullptr;
    if (flycam && flycam->FlyByActive && !flycam->followCharacter)
        flycam->transform.TurnInWorld(degrees, Vector3::Up);
}

void VRSmooth::StartRotate(bool left) {
    rotating = true;
    leftRotate = left;
    underWay = 0;
    if (!turnSound.IsNone())
        sounds->PlayAt(turnSound, transform.Position());
}

void VRSmooth::TurnAboutHead(float degrees) const {
    rig->transform.TurnAround(rig->centerEyeAnchor->transform.Position(), Vector3::Up, degrees);
}

bool VRSmooth::IsStickBusy() const {
    return StickTurnsPreview() || hand->scrollsList;
}

bool VRSmooth::StickTurnsPreview() const {
    return AppSettings::instance->spawnRotateWithJoystick && hand == rig->MainHand() && rig->IsPlacing();
}
