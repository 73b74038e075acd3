/*
 * Keeps a weapon's owner, place, visibility, shots and floating in step between peers. Events of
 * the gun and the item reach the owner's copy, which sends calls to the others, and their copies
 * act them out. A weapon of the room takes two rounds: `SetWeaponStored` asks the master for it
 * and returns, and `OnOwnerChanged` calls it again once the weapon has its new owner. `OnFrame`
 * drives what takes time: replayed shots on the other peers, floating on the owner's.
 */
#include "game/weapons/carrying/WeaponNetManager.h"

#include <cmath>

#include "engine/Game.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkTransform.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Find.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

/// The others make up the shots of a string for so long; its owner renews the word sooner than that.
constexpr float LongestReplay = 0.8f, RenewalOfString = 0.5f;

constexpr float RiseTime = 1, RiseHeight = 1;
constexpr float BobHeight = 0.03f, BobSpeed = 0.5f;
constexpr float LongestFloat = 5;

}  // namespace

void WeaponNetManager::Describe(ClassOf<WeaponNetManager>& it) {
    it.Field("shouldFloat", &WeaponNetManager::shouldFloat);
    it.Field("floatingVis", &WeaponNetManager::floatingVis);
    it.Field("toInactivate", &WeaponNetManager::toInactivate);
    it.Field("clientsXRotation", &WeaponNetManager::clientsXRotation);
    it.Field("initialInventory", &WeaponNetManager::initialInventory);
    it.Remote("ShootRPC", &WeaponNetManager::ShootRPC, From::Owner);
    it.Remote("StopShootingRPC", &WeaponNetManager::StopShootingRPC, From::Owner);
    it.Remote("SetUseNetworked", &WeaponNetManager::SetUseNetworked, From::Owner);
    // Calls that set a lasting state keep their latest, so that a latecomer finds it. Shots and
    // `Use` are not kept, as they would be stale by then.
    it.Remote("SetFloatingVisNetworked", &WeaponNetManager::SetFloatingVisNetworked, From::Owner,
              Kept::Latest);
    it.Remote("SetWeaponParent", &WeaponNetManager::SetWeaponParent, From::Owner, Kept::Latest);
    it.Remote("SetWeaponVisbilityNetwork", &WeaponNetManager::SetWeaponVisbilityNetwork, From::Owner,
              Kept::Latest);
    // Whoever claims a weapon doesn't own it yet, so these two are open to anyone and check the
    // caller's right themselves.
    it.Remote("ClaimWeaponNetworked", &WeaponNetManager::ClaimWeaponNetworked, From::Anyone);
    it.Remote("DestroyWeaponNetworked", &WeaponNetManager::DestroyWeaponNetworked, From::Anyone);
}

void WeaponNetManager::OnCreated() {
    photonView = object.Get<NetworkView>();
    myGun = object.GetBelow<VRGunHandler>(Inactive::Include);
    item = object.GetBelow<VRInteractableItem>(Inactive::Include);
    photonView->OwnerChanged.Add(*this, &WeaponNetManager::OnOwnerChanged);
    item->dropEvent.Add(*this, &WeaponNetManager::WeaponDropped);
    if (myGun) {
        myGun->Fired.Add(*this, &WeaponNetManager::OnShoot);
        myGun->CeasedFire.Add(*this, &WeaponNetManager::StopShooting);
    }
    if (!IsMine())
        OnOwnerChanged();
}

void WeaponNetManager::OnFrame() {
    if (timeLeftFiring > 0)
        ReplayString();
    if (isFloating && IsMine())
        Float();
    // `IsMine` comes before the exchange, so on other peers `use` keeps what the owner told. The
    // owner sends changes only.
    if (const Use now = UseNow(); IsMine() && std::exchange(use, now) != now)
        Call(To::Others, &WeaponNetManager::SetUseNetworked, int(now));
}

WeaponNetManager::Use WeaponNetManager::UseNow() const {
    // A lowered gun counts as loading even while the trigger is pressed.
    if (myGun && myGun->isLowered)
        return Use::Loading;
    return item->heldBy && item->heldBy->vrInput->ActionPressed("ACTION") ? Use::Trigger : Use::None;
}

void WeaponNetManager::SetUseNetworked(int told) {
    // A number that is neither `Trigger` nor `Loading` becomes `None`, so nothing outside the enum
    // is stored.
    use = told == int(Use::Trigger) ? Use::Trigger : told == int(Use::Loading) ? Use::Loading : Use::None;
    if (use == Use::Trigger)
        AboutToShoot.Raise();
}

// ---- Shots

void WeaponNetManager::OnShoot() {
    const double now = Game::Current()->clock.Now();
    // During a string, shots within 0.5 s of the last word go untold. For an automatic each word
    // covers 0.8 s, so the next may be 0.3 s late before the others see a gap.
    if (!IsMine() || (myGun->isFiring && now < lastToldShot + RenewalOfString))
        return;
    lastToldShot = now;
    Call(To::Others, &WeaponNetManager::ShootRPC, true, myGun->shootingForce);
}

void WeaponNetManager::StopShooting() {
    if (IsMine() && !object.IsDying())
        Call(To::Others, &WeaponNetManager::StopShootingRPC);
}

void WeaponNetManager::ShootRPC(bool hasBullet, float force) {
    if (!myGun || !myGun->object.IsActive() || !std::isfinite(force))
        return;
    if (!hasBullet)
        return myGun->PlaySound(myGun->dryFireSound);
    AboutToShoot.Raise();
    // Only the first word shows a shot at once. A renewal finds time left and merely extends it,
    // since `ReplayString` already keeps the rhythm.
    if (timeLeftFiring <= 0) {
        myGun->ReplayShot(force);
        untilNextShot = myGun->fireRate;
    }
    if (myGun->firingMode == GunSettings::FiringMode::FULLY_AUTOMATIC)
        timeLeftFiring = LongestReplay;
}

void WeaponNetManager::ReplayString() {
    timeLeftFiring -= FrameTime();
    untilNextShot -= FrameTime();
    if (untilNextShot > 0)
        return;
    // What the frame overshot is taken off the next wait: with a `fireRate` of 0.1 and -0.02 left,
    // the next shot comes in 0.08 s. The floor of 0 keeps long frames from piling up a debt of
    // shots.
    untilNextShot = std::max(untilNextShot + myGun->fireRate, 0.f);
    myGun->ReplayShot(0);
}

// ---- Whose it is

bool WeaponNetManager::IsUpForGrabs() const {
    // Owner 0 stands for the room.
    return photonView->Owner() == 0 && !isMounted && !(myGun && (myGun->aiWeapon || myGun->heldByCharacter));
}

void WeaponNetManager::ClaimWeaponNetworked() {
    // Once a claim has changed the owner from 0, a later one fails `IsUpForGrabs` and changes
    // nothing.
    if (IsMine() && IsUpForGrabs())
        photonView->SetOwner(network->Caller().player);
}

void WeaponNetManager::OnOwnerChanged() {
    if (myGun)
        myGun->RefreshOwnership();
    if (isMounted)
        return;
    item->interactionDisabled = !IsMine() && !IsUpForGrabs();
    if (IsMine()) {
        // It was taken or stored before the claim was granted; only now can its place be told to
        // the others.
        if (item->heldBy || isStored)
            SetWeaponStored(isStored, item->heldBy);
        return;
    }
    // Two reached for it at once, and the other was first.
    if (item->heldBy && !IsUpForGrabs())
        item->heldBy->Drop();
    if (!item->heldBy)
        VRInteractableItem::FreezeItem(object, true);
}

void WeaponNetManager::DestroyWeapon() {
    Call(To::All, &WeaponNetManager::DestroyWeaponNetworked);
}

void WeaponNetManager::DestroyWeaponNetworked() {
    // The call reaches all peers, but only the owner's copy acts on it, so the weapon is destroyed
    // once.
    if (IsMine() && (network->Caller().isOwner || IsUpForGrabs() || !photonView->IsShared()))
        object.Destroy();
}

// ---- Where it is

void WeaponNetManager::SetWeaponStored(bool stored, Ref<VRInteractor> hand) {
    // The drop has to come first: `WeaponDropped` listens for it and turns streaming on, which the
    // `Stream(false)` below must undo.
    if (stored && item->heldBy)
        item->heldBy->Drop();
    if (!hand)
        hand = item->heldBy;
    isStored = stored;
    WeaponPickedup();
    Stream(false);
    SetWeaponVisbilityNetwork(!stored || AskPlayer::WearsWeapons());
    // The others aren't told yet, as `SetWeaponParent` is accepted from the owner alone.
    if (photonView->IsShared() && IsUpForGrabs())
        return Call(To::Master, &WeaponNetManager::ClaimWeaponNetworked);
    if (!IsMine())
        return;
    Call(To::OthersBuffered, &WeaponNetManager::SetWeaponParent, stored, photonView->Owner(),
         !hand || !hand->IsLeftHand(), false);
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    SetWeaponsVisibilityOnClients(!me || !me->IsDead);
}

void WeaponNetManager::ActivateTransformView() {
    if (!IsMine())
        return;
    Stream(true);
    // Here `stored` only means out of the hand; the last argument tells the others to follow the
    // streamed place. No player has to be named, as the receiver checks `viewId` only for a weapon
    // in a hand.
    Call(To::OthersBuffered, &WeaponNetManager::SetWeaponParent, true, 0, false, true);
}

void WeaponNetManager::Mount(SceneObject& carrier) {
    // With `isMounted` set, later drops, changes of owner and calls of `SetWeaponParent` leave its
    // place alone.
    isMounted = item->interactionDisabled = true;
    Stream(false);
    VRInteractableItem::FreezeItem(object, true);
    object.SetParent(carrier);
    transform.SetLocalPosition(Vector3::Zero);
    transform.SetLocalRotation(Quaternion::Identity);
}

void WeaponNetManager::SetWeaponParent(bool stored, int viewId, bool rightHand, bool changePhotonState) {
    // Nobody hangs a weapon on somebody else.
    if (isMounted || (!stored && viewId != network->Caller().player))
        return;
    isInHand = !stored;
    isInRightHand = rightHand;
    // Streaming is on only for a weapon that lies loose. In a hand it would fight with the
    // avatar's movement, and in a slot `changePhotonState` is false.
    Stream(stored && changePhotonState);
    if (stored)
        object.SetParent(nullptr);
    else
        RepositionWeaponFailSafe();
}

void WeaponNetManager::RepositionWeaponFailSafe() {
    // This may be called again while a retry is waiting; cancelling that keeps it to one.
    CancelDelays(&WeaponNetManager::RepositionWeaponFailSafe);
    if (!isInHand || IsMine())
        return;
    const Ref<ZelvorCharacter> holder = AskPlayer::CharacterOf(photonView->Owner());
    // The holder's avatar may not be there yet, so it tries again each second until it is, or
    // until the weapon leaves the hand.
    if (!holder)
        return Delay(1, &WeaponNetManager::RepositionWeaponFailSafe);
    object.SetParent(isInRightHand ? holder->rightHand : holder->leftHand);
    transform.SetLocalPlace(Vector3::Zero, Quaternion::Euler(clientsXRotation, 0, 0), Vector3::One);
}

void WeaponNetManager::Stream(bool on) const {
    if (const Ref<NetworkTransform> transformView = object.Get<NetworkTransform>())
        transformView->SetEnabled(on);
}

void WeaponNetManager::SetWeaponsVisibilityOnClients(bool visible) {
    // Latecomers hear this before they learn who is a giant.
    if (const Ref<ZelvorCharacter> me = ZelvorCharacter::Local(); me && me->ownerIsInTactical && item->heldBy)
        visible = false;
    if (IsMine())
        Call(To::OthersBuffered, &WeaponNetManager::SetWeaponVisbilityNetwork, visible && !isStored);
}

void WeaponNetManager::SetWeaponVisbilityNetwork(bool visible) {
    // Keeps the word as told, before the holder's state changes it, so that `LieWithBody` can work
    // it out anew.
    isShown = visible;
    const Ref<ZelvorCharacter> holder = object.GetAbove<ZelvorCharacter>(Inactive::Include);
    visible = isLying || (visible && !(holder && holder->ownerIsInTactical));
    for (const Ref<SceneObject>& part : object.Children())
        if (std::ranges::count(toInactivate, part) == 0)
            part->SetActive(visible && (part != floatingVis || isFloating));
    // Comes last, so these parts stay off whatever the weapon's visibility.
    for (const Ref<SceneObject>& part : toInactivate)
        part->SetActive(false);
    if (!visible || isLying)
        timeLeftFiring = 0;
}

void WeaponNetManager::LieWithBody(bool lies) {
    isLying = lies;
    SetWeaponVisbilityNetwork(isShown);
}

// ---- Floating

void WeaponNetManager::WeaponDropped() {
    if (!object.IsActive() || !item->object.IsActive() || !IsMine() || isMounted)
        return;
    ActivateTransformView();
    if (shouldFloat)
        Start(FloatWeapon());
}

Routine WeaponNetManager::FloatWeapon() {
    co_await Seconds(1);
    const Ref<RigidBody> body = item->selfBody();
    // Much can happen in that second: the weapon may have been caught, frozen or passed to another
    // owner. After two quick drops, the second routine finds the body kinematic and ends here.
    if (!floatingVis || !body || body->IsKinematic() || item->heldBy || !IsMine())
        co_return;
    // `Float` sets the place itself, so gravity must no longer pull at the body.
    body->SetKinematic(true);
    Call(To::AllBuffered, &WeaponNetManager::SetFloatingVisNetworked, true);
}

void WeaponNetManager::FloatTo(Vector3 place) {
    // Starts lower by the height that `Float` adds: for a place at height 2 it begins at 1. This
    // has to precede the call, which records where the rise starts.
    transform.SetPosition(place - Vector3::Up * RiseHeight);
    object.Get<RigidBody>()->SetKinematic(true);
    Call(To::AllBuffered, &WeaponNetManager::SetFloatingVisNetworked, true);
}

void WeaponNetManager::WeaponPickedup() {
    if (!isFloating)
        return;
    // Ends here at once, without waiting for the network; the others hear of it only from the
    // owner.
    SetFloatingVisNetworked(false);
    if (IsMine())
        Call(To::OthersBuffered, &WeaponNetManager::SetFloatingVisNetworked, false);
}

void WeaponNetManager::SetFloatingVisNetworked(bool activate) {
    isFloating = activate;
    droppedPos = transform.Position();
    timeFloating = 0;
    if (floatingVis)
        floatingVis->SetActive(activate);
}

void WeaponNetManager::Float() {
    timeFloating += FrameTime();
    const float t = Clamp01(timeFloating / RiseTime);
    // Eases in and out, so the weapon neither jerks off nor stops dead: at t = 0.5 the factor is
    // 0.125 * 4 = 0.5, and at 1 it is 1.
    const float risen = RiseHeight * t * t * t * (t * (6 * t - 15) + 10);
    // Stays 0 until the rise is over, so the bobbing sets in without a jump.
    const float bob = BobHeight * std::sin(BobSpeed * std::max(timeFloating - RiseTime, 0.f));
    transform.SetPosition(droppedPos + Vector3::Up * (risen + bob));
    transform.Turn(Vector3{5, 0.2f, 5} * FrameTime());
    if (initialInventory && timeFloating > LongestFloat) {
        // Floating has to end before the weapon goes back, or `OnFrame` would go on moving it.
        WeaponPickedup();
        AskPlayer::TakeBack(*item);
    }
}
