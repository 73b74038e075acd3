/*
 * Throws the axe, moves it through the air itself and brings it back. Letting go, by a real arm or
 * after the wind-up of ThrowAtScreen, leads through dropEvent to ThrowAxe, which sets flying; Fly
 * then moves the axe until it sticks, and flying stays true while it does. A long enough beckoning
 * leads through ReturnAxe to isReturning, and ComeHome ends in ResetAxe. A pickup clears both
 * flags. Sound and trail follow the measured movement and not these flags.
 */
#include "game/weapons/melee/ThrowableAxe.h"

#include "engine/effects/Trail.h"
#include "engine/input/Input.h"
#include "engine/maths/Geometry.h"
#include "engine/physics/RigidBody.h"
#include "engine/sound/SoundSource.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/carrying/HandMoves.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/melee/AxeCollisionsController.h"

namespace {

/// A hand that is slower only lets go of it.
constexpr float SlowestThrow = 1.5f;
/// It falls more slowly than a stone, or nobody could hit with it.
constexpr float AxeGravity = 0.5f;
constexpr float SecondsOfWindUp = 0.16f;
/// From further away the way home always takes two thirds of a second; from nearer, down to a third.
constexpr float FarRecall = 15, SlowestReturn = 1.5f, FastestReturn = 3;
constexpr float ReturnBulge = 2;

}  // namespace

void ThrowableAxe::Describe(ClassOf<ThrowableAxe>& it) {
    it.Field("damage", &ThrowableAxe::damage);
    it.Field("throwForce", &ThrowableAxe::throwForce);
    it.Field("screenThrowSpeed", &ThrowableAxe::screenThrowSpeed);
    it.Field("rotationSpeed", &ThrowableAxe::rotationSpeed);
    it.Field("returningSpeed", &ThrowableAxe::returningSpeed);
    it.Field("returnTimer", &ThrowableAxe::returnTimer);
    it.Field("trail", &ThrowableAxe::trail);
    it.Field("audioSource", &ThrowableAxe::audioSource);
    it.Field("throwSound", &ThrowableAxe::throwSound);
    it.Field("flyingSound", &ThrowableAxe::flyingSound);
    it.Field("catchSound", &ThrowableAxe::catchSound);
    it.Method("ACTION", &ThrowableAxe::ACTION);
}

void ThrowableAxe::OnCreated() {
    item = object.Get<VRGunHandler>();
    collisionsController = object.Get<AxeCollisionsController>();
    item->pickupEvent.Add(*this, &ThrowableAxe::ActivateAxe);
    item->dropEvent.Add(*this, &ThrowableAxe::ThrowAxe);
}

void ThrowableAxe::ACTION(Ref<VRInteractor>) {
    if (item->IsHeldOnScreen() && AskPlayer::MayFire() && object.Get<HandMoves>()->Play("Swing"))
        audioSource->PlayOnce(throwSound, 0.5f);
}

void ThrowableAxe::ActivateAxe() {
    target = item->heldBy;
    flying = isReturning = false;
    collisionsController->ComeLoose();
}

void ThrowableAxe::OnFrame() {
    if (item->IsHeldOnScreen() && AskPlayer::MayFire() && input->Get("Second hand").wentDown &&
        object.Get<HandMoves>()->Play("Throw"))
        Start(ThrowAtScreen());
    if (flying) {
        Fly();
        WatchRecall();
    } else if (isReturning) {
        ComeHome();
    }
    ShowFlight();
}

// ---- Out

Routine ThrowableAxe::ThrowAtScreen() {
    constexpr float Loft = 0.05f;
    co_await Seconds(SecondsOfWindUp);
    if (!item->IsHeldOnScreen())
        co_return;
    const ShotRay aim = item->Aim();
    const Vector3 way = aim.End(aim.Cast()) - collisionsController->headAxe->transform.Position();
    // Up by 0.05 on a way of length 1, so a level throw starts about three degrees high. It must
    // be set before Drop, as ThrowAxe takes it from there.
    plannedThrow = (way.Normalized() + Vector3::Up * Loft) * screenThrowSpeed;
    item->heldBy->Drop();
}

void ThrowableAxe::ThrowAxe() {
    const Vector3 arm = item->heldBy && !item->IsHeldOnScreen() ? item->heldBy->Velocity() : Vector3::Zero;
    // A planned throw is used once and cleared, so that it can't drive a later drop. A plain drop
    // at a screen counts as having no arm speed.
    velocity = std::exchange(plannedThrow, std::nullopt).value_or(arm * throwForce);
    const Ref<RigidBody> body = item->selfBody();
    // For a real arm throwForce is on both sides, so the limit is 1.5 m/s of the hand whatever the
    // force.
    if (!body || !object.IsActive() || velocity.Length() < SlowestThrow * throwForce)
        return;
    flying = true;
    returnCount = 0;
    body->SetKinematic(true);
    VRInteractableItem::DisableObjectColliders(*item->item, true);
    audioSource->PlayOnce(throwSound);
}

void ThrowableAxe::Fly() {
    if (collisionsController->IsStuck())
        return;
    Transform& whole = item->item->transform;
    const Vector3 head = collisionsController->headAxe->transform.Position();
    velocity += physics->Gravity() * (AxeGravity * FrameTime());
    // The step of the head is tested before it is made. The turn below goes around the head, so
    // the head keeps to the tested way while the handle whirls.
    if (collisionsController->FlyInto(head, velocity * FrameTime())) {
        velocity = {};
        return;
    }
    whole.TurnAround(head, Cross(Vector3::Up, velocity).Normalized(), rotationSpeed * FrameTime());
    whole.SetPosition(whole.Position() + velocity * FrameTime());
}

// ---- Home

void ThrowableAxe::WatchRecall() {
    const Ref<VRInteractor> caller = AskPlayer::BeckoningHand();
    // A break of a single frame starts the count anew. The beckoning hand becomes the target, even
    // if another one threw.
    returnCount = caller ? returnCount + FrameTime() : 0;
    if (caller)
        target = caller;
    if (returnCount >= returnTimer)
        ReturnAxe();
}

void ThrowableAxe::ReturnAxe() {
    if (!target || !std::exchange(flying, false))
        return;
    collisionsController->ComeLoose();
    isReturning = true;
    returningTime = 0;
    old_pos = item->item->transform.Position();
    // From 7.5 m nearness is 0.5 and the multiplier 2.25, so the way home takes 1 / 2.25, about
    // 0.44 s.
    const float nearness = 1 - std::min(Distance(old_pos, target->transform.Position()) / FarRecall, 1.f);
    distanceMultiplier = SlowestReturn + (FastestReturn - SlowestReturn) * nearness;
}

void ThrowableAxe::ComeHome() {
    returningTime += FrameTime() * distanceMultiplier;
    if (returningTime >= 1 || !target)
        return ResetAxe();
    // The hand is read anew in each frame, so the curve ends at it even if it moves.
    const Transform& hand = target->transform;
    Transform& whole = item->item->transform;
    whole.SetPosition(OnBezier(old_pos, hand.Position() + (hand.Right() + hand.Forward()) * ReturnBulge,
                               hand.Position(), returningTime));
    whole.Turn({returningSpeed * FrameTime(), 0, 0});
}

void ThrowableAxe::ResetAxe() {
    isReturning = false;
    VRInteractableItem::UnFreezeItem(*item->item);
    audioSource->PlayOnce(catchSound);
    // A hand that is gone, or has taken something else meanwhile, can't catch it.
    if (!target || target->heldItem)
        return AskPlayer::TakeBack(*item);
    item->item->transform.SetPlace(item->GetControllerPosition(target), item->GetControllerRotation(target));
    AskPlayer::HandOver(*item, *target);
    target->TriggerHapticPulse(90);
}

void ThrowableAxe::ShowFlight() {
    // By its movement, which is all that the other peers know of.
    constexpr float FlightSpeed = 4, Afterglow = 0.15f;
    const Vector3 place = trail->transform.Position();
    const float way = Distance(place, std::exchange(lastPlace, place));
    const bool isLoose = !item->item->Parent();
    // At 90 frames a second 4 m/s is about 4.4 cm a frame. Shorter steps end the whirl only after
    // 0.15 s, so a brief stall in the movement doesn't cut the sound.
    secondsStill = isLoose && way > FlightSpeed * FrameTime() ? 0 : secondsStill + FrameTime();
    const bool whirls = isLoose && secondsStill < Afterglow;
    // The loop flag also remembers whether the flying sound is on, so it may only be set after
    // these tests.
    if (whirls && !audioSource->loop)
        audioSource->Play(flyingSound);
    else if (!whirls && audioSource->loop)
        audioSource->SetClip({});
    audioSource->loop = whirls;
    trail->SetEnabled(whirls || object.Get<HandMoves>()->IsStriking());
}
