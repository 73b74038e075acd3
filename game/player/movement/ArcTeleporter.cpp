/*
 * Takes an aiming arc from the press of a button or the push of a stick to the player's departure.
 * InputReceived and FollowStick lead to TELEPORT and TELEPORTReleased, which open the arc, go and
 * shut it as the control scheme says. While isOpen is set, OnLateFrame aims anew in each frame.
 * Teleport reads landing, teleportPoint and hoverItem, so it has to run before DisableTeleport,
 * which clears the last two.
 */
#include "game/player/movement/ArcTeleporter.h"

#include "engine/animation/Hinge.h"
#include "engine/log/Log.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Bar.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/VREvent.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/ArcLook.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/player/movement/VRSmooth.h"

// Gives the settings and InputReceived their names. The public ArcDirection, ArcHit and dashActive
// are left out, as they hold results and not settings.
void ArcTeleporter::Describe(ClassOf<ArcTeleporter>& it) {
    it.Field("controlScheme", &ArcTeleporter::controlScheme);
    it.Field("firingMode", &ArcTeleporter::firingMode);
    it.Field("arcImplementation", &ArcTeleporter::arcImplementation);
    it.Field("transition", &ArcTeleporter::transition);
    it.Field("look", &ArcTeleporter::look);
    it.Field("energyGauge", &ArcTeleporter::energyGauge);
    it.Field("offsetTrans", &ArcTeleporter::offsetTrans);
    it.Field("teleportProjectilePrefab", &ArcTeleporter::teleportProjectilePrefab);
    it.Field("teleportArrivalEffectPrefab", &ArcTeleporter::teleportArrivalEffectPrefab);
    it.Field("maxDistance", &ArcTeleporter::maxDistance);
    it.Field("gravity", &ArcTeleporter::gravity);
    it.Field("initialVelMagnitude", &ArcTeleporter::initialVelMagnitude);
    it.Field("timeStep", &ArcTeleporter::timeStep);
    it.Field("raycastLayer", &ArcTeleporter::raycastLayer);
    it.Field("ignoreRaycastLayers", &ArcTeleporter::ignoreRaycastLayers);
    it.Field("onlyLandOnFlat", &ArcTeleporter::onlyLandOnFlat);
    it.Field("slopeLimit", &ArcTeleporter::slopeLimit);
    it.Field("onlyLandOnTag", &ArcTeleporter::onlyLandOnTag);
    it.Field("tags", &ArcTeleporter::tags);
    it.Field("useLastGoodSpot", &ArcTeleporter::useLastGoodSpot);
    it.Field("highLightTeleportSnaps", &ArcTeleporter::highLightTeleportSnaps);
    it.Field("canPickupItems", &ArcTeleporter::canPickupItems);
    it.Field("hideWhenHoldingItem", &ArcTeleporter::hideWhenHoldingItem);
    it.Field("disableRoomRotationWithTrackpad", &ArcTeleporter::disableRoomRotationWithTrackpad);
    it.Field("dashSpeed", &ArcTeleporter::dashSpeed);
    it.Field("fadeDuration", &ArcTeleporter::fadeDuration);
    it.Field("teleportCooldown", &ArcTeleporter::teleportCooldown);
    it.Method("InputReceived", &ArcTeleporter::InputReceived);
    // Before that, an open ramp is still where its model was made, and bars the arc.
    it.RunsAfter<Hinge>();
}

void ArcTeleporter::OnFirstFrame() {
    hand = object.Get<VRInteractor>();
    rig = object.GetAbove<ZelvorPlayerController>();
    // Later methods use hand and look without a check. That holds because the component is
    // switched off here when one is missing, which makes MayMove false.
    if (!hand || !rig || !look) {
        LogError(Path() + ": it needs a look, and has to be on a hand of the rig");
        return SetEnabled(false);
    }
    jetPack = rig->object.Get<JetPack>();
    // Without settings the component stays on but idle, since MayMove asks for them too.
    if (!AppSettings::instance)
        return;
    // The last scene may have ended before it had come back.
    AppSettings::instance->teleportEnergy = 1;
    playerGear->Changed.Add(*this, &ArcTeleporter::ChangeLocomotionType);
    if (RigTravel::Teleports())
        ChangeLocomotionType();
}

void ArcTeleporter::OnFrame() {
    // Comes before the stick is read, so an arc shuts in the same frame in which movement or
    // teleporting is forbidden or the clock stops.
    if (!MayAim())
        DisableTeleport();
    if (AimsByStick() && (MayAim() || IsHeldDown()))
        FollowStick();
}

// Late, so that the line begins where the hand is drawn.
void ArcTeleporter::OnLateFrame() {
    if (!isOpen)
        return;
    // Gathers over the whole opening: a jump that has ended before the button is let go still
    // counts in HasLedNowhere.
    hasFlown |= rig->isJumping;
    graceLeft -= FrameTime();
    Aim();
}

void ArcTeleporter::ChangeLocomotionType() {
    onlyLandOnFlat = !RigTravel::Teleports();
    maxDistance = FullReach;
    // One that has hidden itself from a player who walked.
    if (energyGauge)
        energyGauge->object.SetActive(true);
}

bool ArcTeleporter::WorksMagazines() {
    return playerGear->Uses(&AppSettings::preferredReloadMethod) ==
           AppSettings::PreferredReloadMethod::Manual;
}

bool ArcTeleporter::AimsByStick() {
    return playerGear->Uses(&AppSettings::joystickTeleport) || WorksMagazines();
}

bool ArcTeleporter::MayMove() const {
    return IsOn() && rig && AppSettings::instance && rig->movementEnabled && Game::Current()->clock.scale > 0;
}

bool ArcTeleporter::MayAim() const {
    return MayMove() && rig->teleportEnabled;
}

// Never true together with MayAim, as the two want opposite values of teleportEnabled.
bool ArcTeleporter::IsHeldDown() const {
    return MayMove() && !rig->teleportEnabled && RigTravel::CarriesPayload(*rig);
}

bool ArcTeleporter::IsHandFull() const {
    return hideWhenHoldingItem && hand->heldItem;
}

VRInteractor& ArcTeleporter::TurningHand() const {
    return rig->LeftStickTurns() ? *rig->LeftHand : *hand;
}

// ---- Buttons

void ArcTeleporter::InputReceived(const std::string& action) {
    if (!rig || !AppSettings::instance)
        return;
    if (WorksMagazines()) {
        // Who misses the arc here is told where it is, if it leads anywhere.
        const bool canTravel = MayAim() && (RigTravel::Teleports() || !rig->jetPackDisabled);
        // The top of a pad aims the arc meanwhile.
        const bool isPad = hand->vrInput->hmdType() == VRInput::HMDType::VIVE;
        // The order matters: WorkMagazines acts, so it may run only for the right button, and the
        // hint follows only when it returned false.
        if (action == (isPad ? "MAGAZINE" : "TELEPORT") && !RigTravel::WorkMagazines(*rig) && canTravel)
            RigTravel::TellPlayer(*rig, LocalizationManager::GetText("StickTeleports"));
    } else if (action == "TELEPORT") {
        TELEPORT();
        // Sent for the button alone; FollowStick calls TELEPORT directly and sends no event.
        VREvent::Send("TELEPORT", {Ref<ArcTeleporter>(*this), true});
    } else if (action == "TELEPORTReleased") {
        TELEPORTReleased();
    } else if (controlScheme == ControlScheme::TWO_BUTTON_MODE && action == "SHOW") {
        EnableTeleport();
    } else if (controlScheme == ControlScheme::TWO_BUTTON_MODE && action == "SHOWReleased") {
        DisableTeleport();
    }
}

// Turns the stick's position into one press and one release. Off a VIVE, a lean of 0.85 is a push
// and 0.8 is not; on a VIVE the pad must also be pressed, and 0.6 is the bound.
void ArcTeleporter::FollowStick() {
    const VRInput& controller = *TurningHand().vrInput;
    const float lean = controller.PadPosition().y;
    const bool leans =
        controller.hmdType() == VRInput::HMDType::VIVE ? lean > 0.6f && controller.PadPressed() : lean > 0.8f;
    if (std::exchange(stickLeans, leans) == leans)
        return;
    // Asked only in the frame in which the lean changes. A stick that was busy when pushed
    // therefore doesn't aim once it is free, but has to come back and be pushed again.
    const bool aims = leans && !TurningHand().object.Get<VRSmooth>()->IsStickBusy();
    // Drops the release of a push that never aimed, so TELEPORTReleased runs only after a
    // TELEPORT.
    if (std::exchange(stickAims, aims) == aims)
        return;
    if (aims)
        TELEPORT();
    else
        TELEPORTReleased();
}

void ArcTeleporter::TELEPORT() {
    if (IsHeldDown())
        return RigTravel::TellPlayer(*rig, LocalizationManager::GetText("PayloadGrounds"));
    if (controlScheme == ControlScheme::TWO_BUTTON_MODE)
        Teleport();
    else
        EnableTeleport();
}

void ArcTeleporter::TELEPORTReleased() {
    if (controlScheme != ControlScheme::PRESS_AND_RELEASE)
        return;
    // Has to be asked first: Teleport empties hoverItem and DisableTeleport clears isOpen, and the
    // answer rests on both.
    if (HasLedNowhere())
        TellWhyNot();
    Teleport();
    DisableTeleport();
}

bool ArcTeleporter::HasLedNowhere() const {
    // At a flat screen, a menu that opens lets go of the button.
    const Ref<FPSController> flat = *FPSController::active;
    const bool isGivenUp = rig->IsDead() || (flat && flat->IsMouseFree());
    return isOpen && !canTeleport() && !hoverItem && !hasFlown && !isGivenUp;
}

// ---- Opening and closing

void ArcTeleporter::EnableTeleport() {
    // MayAim stands first because IsHandFull reads hand, which is known to be set only when MayAim
    // holds.
    if (!MayAim() || transitioning || IsHandFull())
        return;
    isOpen = true;
    hasFlown = rig->isJumping;
    // What an earlier opening found must not count for this one, or canTeleport could send the
    // player to an old landing.
    isGoodSpot = wasGoodSpot = isOpeningCounted = false;
    graceLeft = 0;
    nextForetelling = 0;
    LightSnapPoints(true);
    if (jetPack)
        jetPack->GetTeleport(true);
    look->object.SetActive(true);
    if (firingMode == FiringMode::PROJECTILE)
        Launch();
    // Aims at once instead of waiting for OnLateFrame, so a release that comes before it already
    // has a judged spot.
    Aim();
}

void ArcTeleporter::DisableTeleport() {
    // OnFrame calls this in every frame without leave to aim, so all but the first call after an
    // opening must end here.
    if (!std::exchange(isOpen, false))
        return;
    // LightSnapPoints does nothing without highLightTeleportSnaps, so the point that was locked
    // onto is put out separately.
    if (const Ref<TeleportSnapPoint> point = std::exchange(teleportPoint, nullptr))
        point->HoverOff();
    LightSnapPoints(false);
    if (jetPack && MayAim())
        jetPack->GetTeleport(false);
    if (projectile)
        projectile->Destroy();
    hoverItem = nullptr;
    look->object.SetActive(false);
}

void ArcTeleporter::LightSnapPoints(bool on) const {
    if (!highLightTeleportSnaps)
        return;
    for (const Ref<TeleportSnapPoint>& point : FindAll<TeleportSnapPoint>()) {
        if (on && point->IsValidPoint() && !point->HasPlayerInside())
            point->Hover();
        else
            point->HoverOff();
    }
}

void ArcTeleporter::Launch() {
    if (!teleportProjectilePrefab)
        return LogError(Path() + ": teleportProjectilePrefab is not set");
    if (projectile)
        projectile->Destroy();
    const Vector3 ahead = Origin().Forward();
    projectile = Create(*teleportProjectilePrefab, {.position = Origin().Position() + ahead * 0.5f});
    const Ref<RigidBody> body = projectile->GetBelow<RigidBody>();
    if (!body)
        return LogError(Path() + ": Teleport projectile has no rigidbody");
    // The push grows with reach and rig size: a maxDistance of 50 gives 5000 at scale 1 and 10000
    // at scale 2.
    body->AddForce(ahead * (maxDistance * 100 * rig->transform.LocalScale().x));
}

// ---- Going

void ArcTeleporter::Teleport() {
    const double now = Game::Current()->clock.Now();
    if (!isOpen || IsHandFull())
        return;
    // An item under the arc wins over travel: it is picked up even during the cooldown, and
    // neither starts one nor spends energy.
    if (hoverItem) {
        hand->Hover(std::exchange(hoverItem, nullptr));
        hand->TryPickup();
        return;
    }
    if (transitioning || now < nextTeleportTime)
        return;
    if (SoundManager::instance)
        SoundManager::instance->PlayTeleported();
    if (!canTeleport())
        return;

    // Counted from departure, and only when the player really goes. With a cooldown of 0.5, a
    // teleport at 10 bars the next until 10.5.
    nextTeleportTime = now + teleportCooldown;
    Board();
    if (RigTravel::Teleports())
        SpendEnergy();
    const bool prefersDash = playerGear->Uses(&AppSettings::teleportType) == AppSettings::TeleportType::Dash;
    // For an arc the player's setting yields only DASH or INSTANT, so FADE comes solely from a
    // projectile's transition field.
    const Transition move = firingMode == FiringMode::PROJECTILE ? transition
                            : prefersDash                        ? Transition::DASH
                                                                 : Transition::INSTANT;
    // A copy, so that neither the turn below nor later aiming changes the other; both routines
    // take it by value as well.
    Landing to = landing;
    if (move != Transition::DASH && teleportPoint && AppSettings::instance->RotateOnTeleport)
        to.rotation = Quaternion::Look(teleportPoint->transform.Forward().Flat());

    // A new move replaces a dash that is still under way. The flag is cleared here because a
    // stopped routine won't get to do it.
    dash.Stop();
    dashActive = false;
    if (move == Transition::DASH)
        dash = Start(dashTransition(to));
    else if (move == Transition::FADE)
        Start(fadeTransition(to));
    else
        MoveToTarget(to);
}

// It only marks the rig, which gets on or off when it has arrived.
void ArcTeleporter::Board() {
    if (!teleportPoint || !teleportPoint->isVehicle) {
        rig->isOnVehicle = false;
        return;
    }
    // Changing straight from one vehicle to another leaves the old one first. This must precede
    // the assignment below, which overwrites the vehicle it compares with.
    if (rig->isOnVehicle && rig->currentVehicle != teleportPoint->vehicle && rig->myCharacter)
        rig->GetOffVehicle(rig->myCharacter->id);
    rig->isOnVehicle = true;
    rig->currentVehicle = teleportPoint->vehicle;
    teleportPoint->object.SetActive(false);
}
