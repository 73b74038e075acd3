/*
 * Turns the owner's trigger, slides and mouse into a hold on one `GravityGrabbable`, and shows the
 * ray and claws on all peers. While the trigger is pulled, `Search` looks along the aim until
 * `GrabRb` takes a body; `OnPhysicsStep` then draws it to a point `distanceToRb` ahead, until the
 * trigger is let go, the hold is lost or the fire slide hurls it. Other peers learn of `held` by
 * remote calls and of its place through `ReadState`, and steer their copy after it.
 */
#include "game/weapons/force/GravityGunController.h"

#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/ZelvorActor.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/force/GravityGrabbable.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRGunSlide.h"

namespace {

constexpr float LeastFarLimit = 50, SecondsAfterShot = 2, RayIntoNothing = 5;
/// The ray slips off what it can't move when it points so many degrees away.
constexpr float WidestHold = 75;
/// A notch of the wheel changes the distance by this factor.
constexpr float WheelStep = 1.25f;
/// The share of its gap to the holder's body that a copy makes up in a second.
constexpr float CopyPull = 12;

Vector3 MiddleOfBody(const GravityGrabbable& body) {
    // What is unmovable may have no rigid body, so a point one metre above its position stands in
    // for the middle.
    return body.unmovable ? body.transform.Position() + Vector3::Up : body.rb->CentreOfMass();
}

}  // namespace

void GravityGunController::Describe(ClassOf<GravityGunController>& it) {
    it.Inherits<GravityLook>();
    it.Field("gunHandler", &GravityGunController::gunHandler);
    it.Field("fireSlider", &GravityGunController::fireSlider);
    it.Field("distSlider", &GravityGunController::distSlider);
    it.Field("gravityPull", &GravityGunController::gravityPull);
    it.Field("dragForce", &GravityGunController::dragForce);
    it.Field("forceLimit", &GravityGunController::forceLimit);
    it.Field("maxPointerRange", &GravityGunController::maxPointerRange);
    it.Field("pullingMaxForce", &GravityGunController::pullingMaxForce);
    it.Field("rbMinDistance", &GravityGunController::rbMinDistance);
    it.Remote("EnableToolNetworked", &GravityGunController::EnableToolNetworked, From::Owner);
    it.Remote("DisableToolNetworked", &GravityGunController::DisableToolNetworked, From::Owner);
    it.Remote("GrabObjectNetworked", &GravityGunController::GrabObjectNetworked, From::Owner);
    it.Remote("UnGrabObjectNetworked", &GravityGunController::UnGrabObjectNetworked, From::Owner);
    it.Remote("ShotNetworked", &GravityGunController::ShotNetworked, From::Owner);
}

void GravityGunController::OnCreated() {
    gunHandler->SlideReleased.Add(*this, &GravityGunController::SlideReleased);
    gunHandler->dropEvent.Add(*this, &GravityGunController::DisableTool);
    network->PlayerInScene.Add(*this, &GravityGunController::TellNewcomer);
}

void GravityGunController::EnableTool() {
    // A trigger that is already down as the gun is taken does nothing until it has been let go
    // once.
    shoot = false;
    Call(To::All, &GravityGunController::EnableToolNetworked);
}

void GravityGunController::DisableTool() {
    if (IsMine() && !object.IsDying())
        Call(To::All, &GravityGunController::DisableToolNetworked);
}

void GravityGunController::DisableToolNetworked() {
    // On the holder's peer this drops the body; elsewhere it only forgets it.
    ResetGunState();
    mode = Mode::Disabled;
}

void GravityGunController::TellNewcomer(int player) {
    if (!IsMine() || mode != Mode::Grab)
        return;
    // First the mode, then the body, in the order in which the others heard of them.
    Call(Receivers::Player(player), &GravityGunController::EnableToolNetworked);
    if (held)
        Call(Receivers::Player(player), &GravityGunController::GrabObjectNetworked,
             held->object.Get<NetworkView>()->id);
}

float GravityGunController::GetForce() const {
    return fireSlider->Pull() * pullingMaxForce;
}

// ---- The holder

void GravityGunController::OnFrame() {
    // Not at the pickup: one from a crate becomes this player's only a moment later.
    if (mode == Mode::Disabled && gunHandler->heldBy && IsMine())
        EnableTool();
    if (mode != Mode::Grab || !IsMine())
        return;
    timeAfterShooting -= FrameTime();
    FollowTrigger();
    if (gunHandler->IsHeldOnScreen() && AskPlayer::MayFire())
        FollowMouse();
    else if (held)
        FollowDistanceSlide();
    if (held && HasLostHold())
        Shoot(0);
}

void GravityGunController::FollowTrigger() {
    const bool isPulled = gunHandler->IsTriggerPulled();
    const bool isNewPull = !std::exchange(wasPulled, isPulled) && isPulled;
    if (!isPulled) {
        // Letting go rearms the search and lets a body that was refused sound again.
        shoot = true;
        refused = nullptr;
        return ResetGunState();
    }
    if (timeAfterShooting > 0) {
        // Once for each pull, not for each frame of the pause.
        if (isNewPull)
            gunHandler->PlaySound(gunHandler->dryFireSound);
        return;
    }
    if (!shoot)
        return;
    SetRayActive(true);
    gunHandler->ShakeVest();
    if (!held)
        Search();
}

void GravityGunController::FollowMouse() {
    if (held) {
        // One notch takes 10 m to 12.5, or back to 8, within the limits.
        distanceToRb =
            std::clamp(distanceToRb * std::pow(WheelStep, input->mouse.wheel), rbMinDistance, rbMaxDistance);
        distSlider->DrawTo(1 - distanceToRb / rbMaxDistance);
    }
    if (input->Get("Second hand").wentDown && timeAfterShooting <= 0) {
        // Does by key what a hand does to the slide: draws it fully and lets it go.
        fireSlider->DrawTo(1);
        fireSlider->Release();
    }
}

void GravityGunController::FollowDistanceSlide() {
    if (distSlider->heldBy)
        distanceToRb = std::max((1 - distSlider->Travel()) * rbMaxDistance, rbMinDistance);
    else
        distSlider->DrawTo(1 - distanceToRb / rbMaxDistance);
}

void GravityGunController::Search() {
    ShotRay ray = gunHandler->Aim();
    ray.range = maxPointerRange;
    const std::optional<Hit> hit = ray.Cast();
    rayEnd = hit ? hit->point : ray.origin + ray.direction * RayIntoNothing;
    const Ref<GravityGrabbable> body = hit ? hit->collider->object.GetAbove<GravityGrabbable>() : nullptr;
    if (body && body->CanBeGrabbed())
        GrabRb(*body);
    // Also after a grab, where it passes null and thereby clears `refused`.
    Refuse(body && body->IsTooHeavy() ? body : nullptr);
}

void GravityGunController::Refuse(Ref<GravityGrabbable> body) {
    // Sounds only when the ray comes to another body, not for as long as it rests there.
    if (std::exchange(refused, body) != body && body)
        gunHandler->PlaySound(gunHandler->dryFireSound);
}

void GravityGunController::GrabRb(GravityGrabbable& body) {
    held = body;
    body.Grab(gunHandler->Instigator());
    distanceToRb = std::max(Distance(MiddleOfBody(body), transform.Position()), rbMinDistance);
    // The limit is at least 50 m and grows with a farther grab: taken at 80 m, a body may stay
    // there, but not go beyond.
    rbMaxDistance = std::max(distanceToRb, LeastFarLimit);
    Call(To::Others, &GravityGunController::GrabObjectNetworked, body.object.Get<NetworkView>()->id);
}

bool GravityGunController::HasLostHold() const {
    const Ref<ZelvorActor> actor = ZelvorActor::Of(held->object);
    const ShotRay ray = gunHandler->Aim();
    // `IsHeldBy` fails when another player has won the body or it has begun to fall.
    return (actor && actor->IsDead) || !held->IsHeldBy(network->Room().Me().number) ||
           (held->unmovable && Angle(ray.direction, MiddleOfBody(*held) - ray.origin) > WidestHold);
}

void GravityGunController::OnPhysicsStep() {
    // Asks for the gun's owner, not for this player, so that copies steer it, too, and everyone
    // stops once it is let go.
    if (!held || held->unmovable || !held->IsHeldBy(object.Get<NetworkView>()->Owner()))
        return;
    if (IsMine())
        Pull();
    else
        held->rb->SetVelocity((bodyPlace - held->transform.Position()) * CopyPull);
}

void GravityGunController::Pull() const {
    const ShotRay ray = gunHandler->Aim();
    // A spring with a damper. Its stretch is cut to `forceLimit`, so a body far from its point
    // isn't pulled ever harder.
    const Vector3 offset =
        MoveToward({}, ray.origin + ray.direction * distanceToRb - MiddleOfBody(*held), forceLimit);
    // The lift takes it off the ground, where it would only be dragged along.
    held->rb->AddForce(-physics->Gravity() + offset * (gravityPull * held->gravityPull) -
                       held->rb->Velocity() * (dragForce * held->dragForce));
}

void GravityGunController::SlideReleased() {
    // The distance slide raises this too, and a gun that is put away lets go of both.
    if (mode == Mode::Grab && IsMine() && AskPlayer::MayFire() && fireSlider->IsRunningHome() &&
        GetForce() > 0)
        Shoot(GetForce());
}

void GravityGunController::Shoot(float force) {
    // Before `Forget`, which clears `held`. If another player holds the body by now, `Release`
    // does nothing, because this peer is not its judge.
    if (held && force > 0)
        held->Hurl(gunHandler->Aim().direction * force);
    else if (held)
        held->Release();
    Forget();
    SetRayActive(false);
    timeAfterShooting = SecondsAfterShot;
    gunHandler->Kick();
    Call(To::All, &GravityGunController::ShotNetworked);
}

void GravityGunController::ResetGunState() {
    // Runs on all peers when the tool is disabled, but only the one that holds the body may
    // release it.
    if (held && held->IsHeldBy(network->Room().Me().number))
        held->Release();
    Forget();
    SetRayActive(false);
}

void GravityGunController::Forget() {
    // Says so only if there was something to forget; `ResetGunState` comes here in each frame
    // without a pull.
    if (std::exchange(held, nullptr) && IsMine() && !object.IsDying())
        Call(To::Others, &GravityGunController::UnGrabObjectNetworked);
}

// ---- Everybody

void GravityGunController::OnLateFrame() {
    if (!gunHandler->object.IsActive())
        return;
    MoveClaws(FrameTime(), GetForce());
    if (rayActive)
        DrawRay(held ? MiddleOfBody(*held) : rayEnd, bool(held));
}

void GravityGunController::GrabObjectNetworked(int viewId) {
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    held = view ? view->object.Get<GravityGrabbable>() : nullptr;
    // Until the first state arrives, the copy stays where it is instead of chasing the place of an
    // earlier body.
    if (held)
        bodyPlace = held->transform.Position();
}

void GravityGunController::WriteState(ValueList& state) {
    if (mode == Mode::Grab)
        state = {rayActive, bool(held), held ? held->transform.Position() : rayEnd};
}

void GravityGunController::ReadState(StateReader& state) {
    const bool isOn = state.Read<bool>(), rayGrabbing = state.Read<bool>();
    (rayGrabbing ? bodyPlace : rayEnd) = state.ReadPlausible();
    // A state may still say that the ray is on when the tool is disabled here; then it stays off.
    SetRayActive(isOn && mode == Mode::Grab);
}
