/*
 * Runs an object that players carry, drop and deliver, and that explodes when it dies. Grabbing
 * takes some freedoms from the bearer's rig and dropping gives them back. OnFrame follows its
 * state: while carried, NoteWay remembers the last good ground; while loose, its owner lets it
 * come to rest and, where nobody could fetch it, sets it back on a way. Death by ExplodeNetworked
 * goes through DeathEvent to ShowExplosion, which ends in Deliver, as a delivery does.
 */
#include "game/match/modes/objects/ZelvorPayload.h"

#include <cmath>

#include "engine/objects/Create.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/paths/Paths.h"
#include "engine/physics/RigidBody.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/interaction/Grabbable.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/FlyingBody.h"
#include "game/player/movement/RigTravel.h"

void ZelvorPayload::Describe(ClassOf<ZelvorPayload>& it) {
    it.Inherits<ZelvorActor>();
    it.Field("interactable", &ZelvorPayload::interactable);
    it.Field("counterText", &ZelvorPayload::counterText);
    it.Field("progressBar", &ZelvorPayload::progressBar);
    it.Field("sign", &ZelvorPayload::sign);
    it.Field("signText", &ZelvorPayload::signText);
    it.Field("explosion", &ZelvorPayload::explosion);
    it.Remote("ExplodeNetworked", &ZelvorPayload::ExplodeNetworked, From::Master);
}

void ZelvorPayload::OnCreated() {
    ZelvorActor::OnCreated();
    grabbable = object.Get<Grabbable>();
    cameInAt = transform.Position();
    interactable->pickupEvent.Add(*this, &ZelvorPayload::ObjectGrabbed);
    interactable->dropEvent.Add(*this, &ZelvorPayload::ObjectDropped);
    // Another player has been quicker.
    grabbable->Ungrabbed.Add(*this, &ZelvorPayload::LeaveHand);
    DeathEvent.Add(*this, &ZelvorPayload::ShowExplosion);
}

void ZelvorPayload::OnFrame() {
    constexpr float Urgent = 20;
    const bool isHeldHere = bool(interactable->heldBy);
    // Nobody here can take it out of another player's hand, but its own bearer must still be able
    // to let go.
    interactable->interactionDisabled = !isHeldHere && IsCarried();
    if (isHeldHere && ZelvorPlayerController::instance->IsDead())
        LeaveHand();
    if (IsMine() && !IsCarried()) {
        ComeToRest();
    } else {
        // Whoever has it may leave it anywhere.
        isAtRest = false;
        secondsLoose = 0;
    }
    if (IsCarried())
        NoteWay();
    if (const Ref<RigidBody> body = interactable->selfBody()) {
        constexpr float FastestThrow = 8;
        // Only its owner's physics move it, and not even those once it rests. That keeps it from
        // slipping off again after ComeToRest has placed it.
        body->SetKinematic(!IsMine() || isAtRest);
        body->maxSpeed = IsCarried() ? INFINITY : FastestThrow;
    }

    sign->SetActive(!isHeldHere);
    signText->SetText(LocalizationManager::GetText(IsCarried() ? "Defend" : "GripTake"));
    counterText->SetText(LocalizationManager::GetNumber(std::floor(std::max(countDownTimer, 0.0f))));
    counterText->SetColour(countDownTimer < Urgent ? "danger" : "warning");
    // By whole seconds, as the panel is drawn anew for each change.
    progressBar->SetValue(stageTimer > 0 ? 1 - std::floor(countDownTimer) / stageTimer : 0);
}

// Held by a hand here, or taken by somebody elsewhere, which shows only in the grabbable.
bool ZelvorPayload::IsCarried() const {
    return interactable->heldBy || !grabbable->isGrabbable;
}

/// None on ground that only a flight leaves: who carries it on from there could not. On some maps it begins
/// where only a flight leads.
std::optional<Vector3> ZelvorPayload::WayNear(float within) const {
    const std::optional<Vector3> ground = Paths::instance->NearestPoint(transform.Position(), within);
    const bool leadsOn =
        ground && (FlyingBody::LeadsHome(*ground) || Paths::instance->CanReach(*ground, cameInAt));
    return leadsOn ? ground : std::nullopt;
}

// Remembers ground within 2 as carriedAt and counts the seconds without any. Every peer notes
// this, so whoever owns it later knows the place as well, but only the bearer's own game brings
// them back.
void ZelvorPayload::NoteWay() {
    const std::optional<Vector3> ground = WayNear(2);
    secondsAstray = ground ? 0 : secondsAstray + FrameTime();
    if (ground)
        carriedAt = ground;
    else if (interactable->heldBy)
        BringBack();
}

void ZelvorPayload::BringBack() {
    // Its bearer can't fly, so a wider place holds them, too.
    constexpr float LongestFall = 4, Shaft = 6;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // Moves the bearer only when there is a place to go to, they have been off the ways for 4
    // seconds, they ride nothing, and walls hem them in.
    if (!carriedAt || secondsAstray < LongestFall || rig.isOnVehicle ||
        !FlyingBody(rig.object).IsHemmedIn(RigTravel::Feet(rig), Shaft))
        return;
    secondsAstray = 0;
    rig.MovePlayerToPosition(*carriedAt);
}

void ZelvorPayload::ComeToRest() {
    constexpr float Thrown = 1, LongestFall = 4, Still = 0.5f, HandleHeight = 0.35f;
    if (isAtRest)
        return;
    RigidBody& body = *interactable->selfBody();
    // Held still by another, it has fallen asleep here.
    if ((secondsLoose += FrameTime()) < Thrown)
        return body.Wake();
    // After the first second it rests as soon as it is slow. After 4 seconds it rests in any case,
    // so that an endless fall comes to an end.
    if (body.Velocity().Length() > Still && secondsLoose < LongestFall)
        return;
    // Set before the search for ground, so that the search is made once for each landing and not
    // in every frame.
    isAtRest = true;
    const std::optional<Vector3> ground = WayBack();
    if (!ground)
        return;
    // Nobody could fetch it from a cliff, or from below the ground. It may have been carried last on the
    // brink of that, and must not slip off again.
    transform.SetPosition(*ground + Vector3::Up * HandleHeight);
    body.SetVelocity({});
}

// Where to put it, or nothing if it may stay. A way within 1 lets it lie; otherwise it returns to
// where it was last carried. If it never was, it may stay within 2 of its start, provided that
// ways are near. Beyond that it goes to the start if only a flight leads from there, and else to
// the nearest ground that leads home.
std::optional<Vector3> ZelvorPayload::WayBack() const {
    constexpr float OnTheWays = 1, BesideThem = 3, ByItself = 2;
    if (WayNear(OnTheWays))
        return std::nullopt;
    if (carriedAt)
        return carriedAt;
    // Maps put it onto a gate.
    const std::optional<Vector3> start = Paths::instance->NearestPoint(cameInAt, BesideThem);
    if (start && Distance(transform.Position(), cameInAt) < ByItself)
        return std::nullopt;
    const bool needsFlight = start && !FlyingBody::LeadsHome(*start);
    return needsFlight ? start : FlyingBody::NearestWayHome(transform.Position());
}

void ZelvorPayload::ObjectGrabbed() {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    grabbable->Grab();
    // Saves the old values and sets the new ones together. Saving again before a drop would store
    // the restricted values as the bearer's own, and the jet pack would stay disabled for good.
    if (!freedoms)
        freedoms = {std::exchange(rig.jetPackDisabled, true), std::exchange(rig.energyShieldEnabled, false),
                    std::exchange(rig.teleportEnabled, rig.teleportEnabled && RigTravel::Teleports())};
}

void ZelvorPayload::ObjectDropped() {
    if (!freedoms)
        return;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    rig.jetPackDisabled = freedoms->jetPackDisabled;
    rig.energyShieldEnabled = freedoms->energyShieldEnabled;
    rig.teleportEnabled = freedoms->teleportEnabled;
    // Emptied before Ungrab: if Ungrabbed calls LeaveHand from there, it finds nothing more to
    // drop.
    freedoms.reset();
    grabbable->Ungrab();
}

void ZelvorPayload::LeaveHand() {
    if (freedoms && interactable->heldBy)
        interactable->heldBy->Drop();
}

void ZelvorPayload::Deliver() {
    // The hand has to let go before the object is switched off, so that the bearer gets their
    // freedoms back.
    LeaveHand();
    object.SetActive(false);
}

void ZelvorPayload::ExplodeNetworked() {
    // A second call must not let it die twice.
    if (IsDead)
        return;
    CurrentHealth = 0;
    ActorDeath();
}

void ZelvorPayload::ShowExplosion() {
    if (explosion)
        Create(*explosion, {.position = transform.Position()});
    Deliver();
}
