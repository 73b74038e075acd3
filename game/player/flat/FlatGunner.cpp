/*
 * Puts both hands on a mounted gun at a tap of the grip key, keeps them there while the view aims
 * it, and leaves a vehicle when the key is held. `manned` is the gun in use, and `laidAside` one
 * that the hand menu has interrupted and that is taken up again later. Each frame settles lost
 * grips first, then the key, then the aim, so that a gun just taken is aimed at once. While
 * `HasGripKey` holds, `FlatGrip` leaves the key alone.
 */
#include "game/player/flat/FlatGunner.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/maths/Numbers.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/flat/FlatGrip.h"
#include "game/player/flat/FlatHands.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/guns/GunHandles.h"

namespace {

/// Nobody leaves the ship that takes them home.
bool MayLeave() {
    return AppSettings::instance->gameState != GameState::GameEnded;
}

}  // namespace

void FlatGunner::Describe(ClassOf<FlatGunner>& it) {
    it.RunsAfter<FlatHands>();
    it.RunsAfter<VehicleSeats>();
}

void FlatGunner::OnCreated() {
    rig = object.GetAbove<ZelvorPlayerController>();
}

bool FlatGunner::HasGripKey() const {
    return (rig->isOnVehicle && MayLeave()) || manned || InReach();
}

std::string FlatGunner::Prompt() const {
    // Handles within reach go before leaving, though aboard a long press still leaves.
    return manned ? "" : InReach() ? "GripHandles" : "GripLeave";
}

// Gives the first gun that fits, not the nearest. On foot it must also lie within 60 degrees of
// the view to either side; aboard, the distance alone decides.
Ref<GunHandles> FlatGunner::InReach() const {
    constexpr float ArmsReach = 1.4f, InView = 60;
    const Transform& eyes = rig->centerEyeAnchor->transform;
    for (const Ref<GunHandles>& gun : FindAll<GunHandles>()) {
        const Vector3 grips =
            (gun->leftHandle->transform.Position() + gun->rightHandle->transform.Position()) / 2;
        const Vector3 way = gun->transform.Position() - eyes.Position();
        if (gun->IsUsable() && Distance(grips, eyes.Position()) < ArmsReach &&
            (rig->isOnVehicle || Angle(way.Flat(), eyes.Forward().Flat()) < InView))
            return gun;
    }
    return nullptr;
}

void FlatGunner::OnFrame() {
    // A hand that has slipped, or has drawn a weapon, takes the other one with it.
    if (manned && (!manned->IsHeldByBoth() || rig->IsDead())) {
        // Only a menu opened aboard keeps the gun in mind. Any other loss also forgets one laid
        // aside earlier.
        laidAside = rig->contextualUIOpen && rig->isOnVehicle ? manned : nullptr;
        LetGo();
    }
    // The menu may have been left to show a place or a target, for which the hand has to be free.
    if (laidAside && !rig->contextualUIOpen && !rig->IsCommanding())
        if (const Ref<GunHandles> gun = std::exchange(laidAside, nullptr);
            rig->isOnVehicle && !rig->IsDead() && gun == InReach())
            Take(*gun);
    if (!object.Get<FPSController>()->IsMouseFree() && !rig->IsDead() && !rig->IsPlacing())
        FollowKey();
    if (manned)
        Aim();
}

// On foot a press counts at once. Aboard it may still become a long one, so a tap is known only on
// release: let go after 0.3 s it takes or frees a gun, held for 0.6 s it leaves.
void FlatGunner::FollowKey() {
    constexpr float SecondsToLeave = 0.6f;
    const KeyState& key = input->Get("Grip");
    bool isTapped = key.wentDown && !rig->isOnVehicle;
    if (key.wentDown && rig->isOnVehicle)
        heldSeconds = 0;
    if (heldSeconds >= 0 && !key.isHeld) {
        heldSeconds = -1;
        isTapped = true;
    } else if (heldSeconds >= 0 && MayLeave() && (heldSeconds += FrameTime()) >= SecondsToLeave) {
        // Below 0 no press is being timed, so letting go of the key after leaving is no tap.
        heldSeconds = -1;
        LetGo();
        rig->GetOffVehicle(rig->myCharacter->id);
    }

    if (isTapped && manned)
        LetGo();
    else if (const Ref<GunHandles> gun = isTapped ? InReach() : nullptr)
        Take(*gun);
}

void FlatGunner::Take(GunHandles& gun) {
    // Both hands must be empty before they can take the handles. This also has the weapon come
    // back later.
    object.Get<FlatGrip>()->MakeRoom();
    rig->LeftHand->Drop();
    manned = gun;
    for (const Ref<VRInteractor>& hand : {rig->LeftHand, rig->RightHand}) {
        hand->Hover(hand->IsLeftHand() ? gun.leftHandle : gun.rightHandle);
        hand->TryPickup();
    }
}

void FlatGunner::LetGo() {
    // Cleared before the gun is told, so that a second call finds nothing to do.
    if (const Ref<GunHandles> gun = std::exchange(manned, nullptr))
        gun->LetGo();
}

void FlatGunner::Aim() const {
    // A hand may have failed to take its handle; the next frame then frees the other.
    if (!manned->IsHeldByBoth())
        return;
    // On foot the gunner swings round with the gun, or would look across its barrels.
    if (constexpr float Behind = 0.85f, SteepestLean = 60; !rig->isOnVehicle) {
        // Stands 0.85 m behind the gun along its level direction; the rig keeps its own height.
        const Vector3 stand =
            manned->transform.Position() - manned->AimDirection().Flat().Normalized() * Behind;
        rig->transform.SetPosition(stand.Flat() + Vector3::Up * rig->transform.Position().y);
        // Aimed down, its breech rises into the view: the head leans over it, and so stays behind the sight.
        Transform& head = object.Get<FPSController>()->playerCamera->transform;
        const float down = std::clamp(-std::asin(head.Forward().y) * ToDegrees, 0.0f, SteepestLean);
        // From the gun to the head. Turning this by the pitch swings the head around the gun: half
        // a metre above it and looking 60 degrees down, the head moves 0.86 m forward and 0.49 m
        // up. Looking level or upwards, it stays.
        const Vector3 upright{0, head.Position().y - manned->transform.Position().y, -Behind};
        head.SetLocalPosition(head.LocalPosition() + Quaternion::Euler(down, 0, 0) * upright - upright);
    }
    // Read after rig and head have moved, as the target depends on where the eyes are now.
    const Transform& eyes = rig->centerEyeAnchor->transform;
    const Vector3 target = manned->FirstSeen(eyes.Position(), eyes.Forward());
    for (const Ref<GunHandle>& handle : {manned->leftHandle, manned->rightHandle})
        handle->heldBy->transform.SetPlace(manned->GripToward(*handle, target), handle->transform.Rotation());
}
