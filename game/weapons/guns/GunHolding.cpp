// How a `VRGunHandler` lies in one hand, and in two.

#include "game/weapons/AskPlayer.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRGunSlide.h"
#include "game/weapons/parts/VRMagazine.h"

namespace {

/// Hands that are nearer to each other only steady the gun: the line between them would swing wildly.
constexpr float ShortestAimingBase = 0.12f;
constexpr Vector3 LoweredShift{0, -0.06f, -0.03f}, LoweredTurn{24, -14, 18};

}  // namespace

bool VRGunHandler::IsHeldOnScreen() const {
    return AskPlayer::PlaysOnScreen() && AskPlayer::Owns(heldBy);
}

bool VRGunHandler::Pickup(Ref<VRInteractor> hand) {
    if (!hand->CanGrabObjects())
        return false;
    // It may be hidden in its slot, where it could not even fly to the hand.
    if (const Ref<WeaponNetManager> manager = item->Get<WeaponNetManager>(); manager && !object.IsActive()) {
        manager->SetWeaponVisbilityNetwork(true);
        // Who commands from above shows nothing that is not in hand yet.
        object.SetActive(true);
    }
    if (!VRInteractableItem::Pickup(hand))
        return false;
    recoil = {};
    // Whoever steers the whole body by keys can't keep a gun clear of walls.
    if (IsHeldOnScreen())
        DisableObjectColliders(*item, true);
    return true;
}

void VRGunHandler::Drop(bool addControllerVelocity, Ref<VRInteractor> hand) {
    for (const Ref<VRSecondHeld>& grip : {secondHeld, Ref<VRSecondHeld>(slide)})
        if (grip && grip->heldBy)
            grip->heldBy->Drop();
    TriggerReleased();
    VRInteractableItem::Drop(addControllerVelocity, hand);
}

void VRGunHandler::EnableHover(Ref<VRInteractor> hand) {
    VRInteractableItem::EnableHover(hand);
    if (slide)
        slide->EnableHover(hand);
    if (magazine)
        magazine->EnableHover(hand);
}

void VRGunHandler::DisableHover(Ref<VRInteractor> hand) {
    VRInteractableItem::DisableHover(hand);
    if (slide)
        slide->DisableHover(hand);
    if (magazine)
        magazine->DisableHover(hand);
}

void VRGunHandler::CheckIK(bool pickingUp, Ref<VRInteractor> hand) {
    VRInteractableItem::CheckIK(pickingUp, hand);
    if (!hand || !hand->ikTarget)
        return;
    if (const std::string& pose = hand->IsLeftHand() ? leftHandIKPoseName : rightHandIkPoseName;
        !pose.empty())
        hand->GetVRRigRoot()->Broadcast("CheckForTrigger",
                                        ValueList{Ref<VRGunHandler>(*this), pose, pickingUp});
}

Vector3 VRGunHandler::GetLocalHeldPosition(Ref<VRInteractor> hand) {
    const Vector3 rest = VRInteractableItem::GetLocalHeldPosition(hand);
    if (heldBy != hand)
        return rest;
    return rest + GetLocalHeldRotation(hand) * recoil.Shift() + LoweredShift * lowering;
}

Quaternion VRGunHandler::GetLocalHeldRotation(Ref<VRInteractor> hand) {
    Quaternion rest = VRInteractableItem::GetLocalHeldRotation(hand);
    if (heldBy != hand)
        return rest;
    const bool hasSecondHand = usingSecondHeld && secondHeld && secondHeld->heldBy;
    if (hasSecondHand && secondHeld->GripPoint().Length() > ShortestAimingBase)
        rest = TwoHandedRotation(*hand);
    return rest * recoil.Turn() * Quaternion::Euler(LoweredTurn * lowering);
}

Quaternion VRGunHandler::TwoHandedRotation(VRInteractor& hand) const {
    const Vector3 other = secondHeld->heldBy->getControllerAnchorOffset()->transform.Position();
    const Vector3 line = hand.getControllerAnchorOffset()->transform.PointToLocal(other);
    if (reverseSecondHeld)
        return Quaternion::Look(-line);
    // The grip need not lie on the barrel's axis; it is the grip that has to meet the hand.
    return Quaternion::Look(line) * Quaternion::Look(secondHeld->GripPoint()).Inverse();
}
