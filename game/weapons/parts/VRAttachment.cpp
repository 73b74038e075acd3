/*
 * Carries a part from the hand onto a gun and off again. A snap-on part is seated by Drop when it
 * is let go within reach; a slide part is caught by Step at its track, and SlideAlongTrack then
 * moves it by `depth` until it seats, loosens or leaves. Enter links part and receiver and Leave
 * unlinks them, while AttachToGunHandler and DetatchFromGunHandler change the gun's values and put
 * them back. A part on its track therefore has a `currentReceiver` while `attachedToGun` is false,
 * and the two must not be taken for one another.
 */
#include "game/weapons/parts/VRAttachment.h"

#include "engine/maths/Numbers.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "game/interaction/VREvent.h"
#include "game/interaction/VRUtils.h"
#include "game/weapons/guns/GunEffects.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

constexpr int EntryPulse = 90;
constexpr float EjectSpeed = 1.5f;
/// Shares of the track: a hand that trembles neither loosens a part nor loses it at the entry.
constexpr float TrackPlay = 0.15f;

// Takes down the gun's present values in the form of a fitting, so that Refit can later write them
// back just as it writes a part's.
VRAttachment::AttachmentPosition FittingOf(const VRGunHandler& gun) {
    const Ref<GunEffects> effects = gun.object.Get<GunEffects>();
    return {.useNewShootDirection = true,
            .newShootOrigin = gun.shootOrigin,
            .newShootDirection = gun.shootDirection,
            .newShotMode = gun.shotMode,
            .newBulletsPerShot = gun.bulletsPerShot,
            .newConeSize = gun.coneSize,
            .newFireSound = gun.fireSound,
            .newDryFireSound = gun.dryFireSound,
            .useLaserSight = effects && effects->laserPointerEnabled};
}

/// Gives the gun those of the values that the fitting is about.
void Refit(VRGunHandler& gun, const VRAttachment::AttachmentPosition& fitting,
           const VRAttachment::AttachmentPosition& values) {
    // `fitting` only says which values are touched, and `values` says what they become. Attaching
    // passes the same fitting for both; detaching passes the values saved in `gunBefore`.
    if (fitting.useNewShootDirection) {
        gun.shootOrigin = values.newShootOrigin;
        gun.shootDirection = values.newShootDirection;
        gun.shotMode = values.newShotMode;
        gun.bulletsPerShot = values.newBulletsPerShot;
        gun.coneSize = values.newConeSize;
    }
    // The test is on the fitting's sound and not on the one to be written, so a gun that had no
    // sound of its own gets that back too.
    if (!fitting.newFireSound.IsNone())
        gun.fireSound = values.newFireSound;
    if (!fitting.newDryFireSound.IsNone())
        gun.dryFireSound = values.newDryFireSound;
    if (fitting.useLaserSight)
        gun.object.Get<GunEffects>()->SetLaserPointerEnabled(values.useLaserSight);
}

}  // namespace

void VRAttachmentReceiver::Describe(ClassOf<VRAttachmentReceiver>& it) {
    it.Field("gunHandler", &VRAttachmentReceiver::gunHandler);
    it.Field("attachmentId", &VRAttachmentReceiver::attachmentId);
    it.Field("entryPosition", &VRAttachmentReceiver::entryPosition);
    it.Field("reach", &VRAttachmentReceiver::reach);
    it.Event("attachEvent", &VRAttachmentReceiver::attachEvent);
    it.Event("detachEvent", &VRAttachmentReceiver::detachEvent);
}

void VRAttachment::AttachmentPosition::Describe(ClassOf<AttachmentPosition>& it) {
    it.Field("gunHandlerAttachmentId", &AttachmentPosition::gunHandlerAttachmentId);
    it.Field("receiverAttachmentId", &AttachmentPosition::receiverAttachmentId);
    it.Field("useNewShootDirection", &AttachmentPosition::useNewShootDirection);
    it.Field("newShootOrigin", &AttachmentPosition::newShootOrigin);
    it.Field("newShootDirection", &AttachmentPosition::newShootDirection);
    it.Field("newShotMode", &AttachmentPosition::newShotMode);
    it.Field("newBulletsPerShot", &AttachmentPosition::newBulletsPerShot);
    it.Field("newConeSize", &AttachmentPosition::newConeSize);
    it.Field("newFireSound", &AttachmentPosition::newFireSound);
    it.Field("newDryFireSound", &AttachmentPosition::newDryFireSound);
    it.Field("useLaserSight", &AttachmentPosition::useLaserSight);
}

void VRAttachment::Describe(ClassOf<VRAttachment>& it) {
    it.Inherits<VRInteractableItem>();
    it.Field("attachmentRefs", &VRAttachment::attachmentRefs);
    it.Field("slideAttachment", &VRAttachment::slideAttachment);
    it.Field("autoLoad", &VRAttachment::autoLoad);
    it.Field("autoLoadSpeed", &VRAttachment::autoLoadSpeed);
    it.Field("highlight", &VRAttachment::highlight);
    it.Field("highlightMaterial", &VRAttachment::highlightMaterial);
    it.Field("readyToAttachMaterial", &VRAttachment::readyToAttachMaterial);
    it.Field("attachSound", &VRAttachment::attachSound);
    it.Field("detatchSound", &VRAttachment::detatchSound);
    it.Field("slideAttachSound", &VRAttachment::slideAttachSound);
    it.Event("attachEvent", &VRAttachment::attachEvent);
    it.Event("detatchEvent", &VRAttachment::detatchEvent);
}

void VRAttachment::OnCreated() {
    VRInteractableItem::OnCreated();
    const Ref<NetworkView> view = object.Get<NetworkView>();
    if (!view)
        return;
    // It goes with the gun that it sits in, whoever laid it out.
    view->endsFor = [this](int player) { return object.Get<NetworkView>()->Owner() == player; };
}

// The highlight copy hangs under the gun's receiver and not under this part, so it has to be
// destroyed separately.
void VRAttachment::OnDestroyed() {
    if (highlightInstance)
        highlightInstance->Destroy();
}

// ---- On the gun

const VRAttachment::AttachmentPosition* VRAttachment::GetAttachmentPosition(
    const VRAttachmentReceiver& receiver) const {
    // Both ids have to match, and the first entry that does so wins.
    for (const AttachmentPosition& fitting : attachmentRefs)
        if (fitting.gunHandlerAttachmentId == receiver.gunHandler->attachmentId &&
            fitting.receiverAttachmentId == receiver.attachmentId)
            return &fitting;
    return nullptr;
}

// Ties the part to the receiver from both sides and puts it at the receiver's origin. It doesn't
// touch `depth` or the gun's values, so a caller on the track has to place the part afterwards.
void VRAttachment::Enter(VRAttachmentReceiver& receiver) {
    currentReceiver = receiver;
    receiver.currentAttachment = *this;
    parents = {receiver.gunHandler};
    // From now on the gun carries it, also while a hand is on it.
    canBeHeld = false;
    FreezeItem(*item, true);
    item->SetParent(receiver.object);
    item->transform.SetLocalPlace(Vector3::Zero, Quaternion::Identity, Vector3::One);
    ShowHighlight(nullptr);
    OnLoose(false);
}

void VRAttachment::AttachToGunHandler(VRAttachmentReceiver& receiver, bool playSound) {
    // A part that slid in has been through Enter already; going through it again leaves the same
    // links and puts it exactly in its seat.
    Enter(receiver);
    depth = 1;
    attachedToGun = true;
    // This has to be saved before Refit overwrites the gun, or detaching would bring back the
    // part's own values.
    gunBefore = FittingOf(*receiver.gunHandler);
    if (const AttachmentPosition* fitting = GetAttachmentPosition(receiver))
        Refit(*receiver.gunHandler, *fitting, *fitting);
    if (playSound)
        PlaySound(attachSound);
    attachEvent.Raise();
    receiver.attachEvent.Raise();
    VREvent::Send("AttachmentAttached", getSelfParam());
}

// `currentReceiver` stays set, because a slide part is still on its track at this point and may be
// pushed back in.
void VRAttachment::DetatchFromGunHandler(VRAttachmentReceiver& receiver) {
    attachedToGun = false;
    if (const AttachmentPosition* fitting = GetAttachmentPosition(receiver))
        Refit(*receiver.gunHandler, *fitting, gunBefore);
    PlaySound(detatchSound);
    detatchEvent.Raise();
    receiver.detachEvent.Raise();
    VREvent::Send("AttachmentDetatched", getSelfParam());
}

void VRAttachment::Leave() {
    // Detaching needs the receiver, so it comes before the link is cut below.
    if (attachedToGun)
        DetatchFromGunHandler(*currentReceiver);
    // The part starts out inside the gun, so each of its colliders is told to ignore those on the
    // gun's object. The gun is reached through `currentReceiver`, which is cleared only after
    // this.
    for (const Ref<Collider>& own : item->GetAllBelow<Collider>())
        for (const Ref<Collider>& guns : currentReceiver->gunHandler->object.GetAll<Collider>())
            own->Ignore(*guns);
    std::exchange(currentReceiver, nullptr)->currentAttachment = nullptr;
    parents.clear();
    canBeHeld = true;
    interactionDisabled = false;
}

void VRAttachment::Eject() {
    if (!currentReceiver)
        return;
    if (heldBy)
        heldBy->Drop();
    // `entryPosition` leads from the seat to the entry, so its direction is the way out. It has to
    // be read before Leave clears the receiver.
    const Vector3 out =
        currentReceiver->transform.DirectionToWorld(currentReceiver->entryPosition).Normalized();
    Leave();
    Drop(false);
    if (const Ref<RigidBody> body = selfBody())
        body->SetVelocity(out * EjectSpeed);
}

// ---- In the hand

bool VRAttachment::Pickup(Ref<VRInteractor> hand) {
    // A snap-on part comes off the gun as soon as it is grabbed. One that slides stays linked, and
    // leaves only when it is pulled out past the entry.
    if (currentReceiver && !slideAttachment)
        Leave();
    if (!VRInteractableItem::Pickup(hand))
        return false;
    // It has to get into the gun, not push it away.
    DisableObjectColliders(*item, true);
    // Keeps the part from jumping to the hand: with the part at depth 1 and the hand at 0.7,
    // `lead` is 0.3, and the first step gives 1 again.
    if (currentReceiver)
        lead = depth - DepthOfHand();
    OnLoose(false);
    return true;
}

void VRAttachment::Drop(bool addControllerVelocity, Ref<VRInteractor> hand) {
    // FindReceiver goes by `heldBy`, so it is asked before the base class ends the hold. Slide
    // parts get none here, since SlideAlongTrack seats them.
    const Ref<VRAttachmentReceiver> receiver = slideAttachment ? nullptr : FindReceiver();
    ShowHighlight(nullptr);
    VRInteractableItem::Drop(addControllerVelocity, hand);
    if (receiver && IsAt(*receiver))
        AttachToGunHandler(*receiver, true);
    OnLoose(!currentReceiver);
}

void VRAttachment::Step() {
    // On a gun the track decides the part's place, so the base class's step is left out.
    if (currentReceiver)
        return SlideAlongTrack();
    VRInteractableItem::Step();
    if (!heldBy || isPickingUp)
        return;
    const Ref<VRAttachmentReceiver> receiver = FindReceiver();
    ShowHighlight(receiver);
    if (!slideAttachment || !receiver || !IsAt(*receiver))
        return;
    // The depth is measured before Enter moves the part to the receiver's origin, where it would
    // always come out as 1. The hand's depth can be had only after Enter, as it is measured
    // against `currentReceiver`.
    depth = DepthOf(item->transform.Position(), *receiver);
    Enter(*receiver);
    lead = depth - DepthOfHand();
    heldBy->TriggerHapticPulse(EntryPulse);
    PlaySound(slideAttachSound);
    SlideAlongTrack();
}

void VRAttachment::SlideAlongTrack() {
    // A seated part that no hand holds has nowhere to go; without this, gravity would pull it out
    // again.
    if (attachedToGun && !heldBy)
        return;
    VRAttachmentReceiver& receiver = *currentReceiver;
    if (heldBy) {
        depth = DepthOfHand() + lead;
    } else {
        // The height of the unit vector towards the entry: 1 with the entry straight up, so the
        // part sinks in, and -1 with it straight down, so it slides out.
        const float downhill = receiver.transform.DirectionToWorld(receiver.entryPosition).Normalized().y;
        // Dividing by the track's length turns metres into shares: 0.6 metres a second on a track
        // of 0.08 is 7.5 lengths a second.
        depth += (autoLoad ? 1 : downhill) * autoLoadSpeed * FrameTime() / receiver.entryPosition.Length();
    }
    // Depth 0 is the entry and 1 the seat. `depth` itself may run beyond both, which the tests
    // below need, but the part is shown no further than the ends.
    item->transform.SetLocalPosition(receiver.entryPosition * (1 - Clamp01(depth)));

    if (attachedToGun) {
        // It loosens below 0.7 but seats only above 0.85, so a hand resting between the two
        // doesn't switch it back and forth.
        if (depth < 1 - 2 * TrackPlay)
            DetatchFromGunHandler(receiver);
    } else if (depth > 1 - TrackPlay) {
        // The hand lets go first, so the part is seated with nobody holding it.
        if (heldBy)
            heldBy->Drop();
        AttachToGunHandler(receiver, true);
    } else if (depth < -TrackPlay) {
        Leave();
        // Enter had parented the part to the receiver, so the hand that still holds it has to pick
        // it up anew.
        if (heldBy)
            Pickup(heldBy);
        else
            Drop(false);
    }
}

// Gives the first free receiver that has a fitting for this part, on the gun in the other hand. It
// is null when that hand is empty, holds something else, or its gun has interaction disabled.
Ref<VRAttachmentReceiver> VRAttachment::ReceiverFor(VRInteractor& hand) const {
    const Ref<VRInteractor> other = hand.GetOtherController();
    const Ref<VRGunHandler> gun =
        other && other->heldItem ? other->heldItem->object.Get<VRGunHandler>() : nullptr;
    if (!gun || gun->interactionDisabled)
        return nullptr;
    for (const Ref<VRAttachmentReceiver>& receiver : gun->object.GetAllBelow<VRAttachmentReceiver>())
        if (!receiver->currentAttachment && GetAttachmentPosition(*receiver))
            return receiver;
    return nullptr;
}

bool VRAttachment::IsAt(const VRAttachmentReceiver& receiver) const {
    const Vector3 place = receiver.transform.PointToLocal(item->transform.Position());
    if (!slideAttachment)
        return place.Length() < receiver.reach;
    // A slide part may be anywhere along the track, so what counts is its distance from the line,
    // and that it has passed the entry.
    const Vector3 foot = VRUtils::ClosestPointOnLine(receiver.entryPosition, Vector3::Zero, place);
    return Distance(foot, place) < receiver.reach && DepthOf(item->transform.Position(), receiver) > 0;
}

float VRAttachment::DepthOf(Vector3 point, const VRAttachmentReceiver& receiver) {
    const Vector3 entry = receiver.entryPosition;
    // Projects the point on the track, so an offset to the side changes nothing. With the entry at
    // -0.08 on y and the point at -0.02, it is 1 - 0.0016 / 0.0064 = 0.75. `entryPosition` must
    // not be zero.
    return 1 - Dot(receiver.transform.PointToLocal(point), entry) / Dot(entry, entry);
}

float VRAttachment::DepthOfHand() const {
    return DepthOf(heldBy->getControllerAnchorOffset()->transform.Position(), *currentReceiver);
}

void VRAttachment::ShowHighlight(Ref<VRAttachmentReceiver> receiver) {
    // A copy under another receiver is of no use for this one, so it goes and a new one is made
    // below.
    if (highlightInstance && (!receiver || highlightInstance->Parent().Get() != &receiver->object))
        highlightInstance->Destroy();
    if (!receiver || !highlight)
        return;
    if (!highlightInstance) {
        highlightInstance = Create(*highlight, {.parent = receiver->object});
        const Transform& look = highlight->transform;
        highlightInstance->transform.SetLocalPlace(look.LocalPosition(), look.LocalRotation(),
                                                   look.LocalScale());
    }
    // Without a material for being ready, the ordinary one stays on at the right place too.
    const bool isReady = IsAt(*receiver) && !readyToAttachMaterial.IsNone();
    for (const Ref<Drawn>& drawn : highlightInstance->GetAllBelow<Drawn>()) {
        drawn->material = isReady ? readyToAttachMaterial : highlightMaterial;
        drawn->outline = {0, 0, 0, 0};
    }
}
