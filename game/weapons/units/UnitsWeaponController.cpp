#include "game/weapons/units/UnitsWeaponController.h"

#include "engine/animation/Animator.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "game/foundation/utilities/Dice.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

constexpr const char* HandgunTemplate = "AK5_HandGun_weapon2";
// As they travel.
constexpr int MountsFlamer = 0, MountsHandgun = 1;
/// Metres by which a unit misses what is no unit, at most.
constexpr float AimScatter = 0.6f;

}  // namespace

void UnitsWeaponController::Describe(ClassOf<UnitsWeaponController>& it) {
    it.Field("weaponAttachPoint", &UnitsWeaponController::weaponAttachPoint);
    it.Field("startsWith", &UnitsWeaponController::startsWith);
    it.Field("flameThrower", &UnitsWeaponController::flameThrower);
    it.Method("MountWeapon", &UnitsWeaponController::MountWeapon);
    it.Remote("MountWeaponNetworked", &UnitsWeaponController::MountWeaponNetworked, From::Owner);
    it.Remote("InstantiateBotWeaponNetworked", &UnitsWeaponController::InstantiateBotWeaponNetworked,
              From::Owner);
    it.Remote("StopFireFlameNetworked", &UnitsWeaponController::StopFireFlameNetworked, From::Owner);
    it.Remote("StopAttackNetworked", &UnitsWeaponController::StopAttackNetworked, From::Owner);
}

void UnitsWeaponController::OnCreated() {
    thisTalvec = object.Get<TalvecAISystem>();
    thisTalvec->OnAttackEvent.Add(*this, &UnitsWeaponController::Attack);
}

void UnitsWeaponController::OnFirstFrame() {
    MountWeapon(startsWith);
}

void UnitsWeaponController::MountWeapon(WeaponType weapon) {
    if (!IsMine() || weapon == WeaponType::Default || currentWeapon != WeaponType::Default)
        return;
    Call(To::AllBuffered, &UnitsWeaponController::MountWeaponNetworked,
         weapon == WeaponType::AK5 ? MountsHandgun : MountsFlamer);
    if (weapon != WeaponType::AK5)
        return;
    // Not in the call above, which a later owner would hear again.
    const Transform& place = weaponAttachPoint->transform;
    const OwnedBy owner = thisTalvec->photonView->Owner() == 0 ? OwnedBy::Room : OwnedBy::Me;
    const Ref<SceneObject> gun = network->Create(HandgunTemplate, place.Position(), place.Rotation(), owner);
    Call(To::AllBuffered, &UnitsWeaponController::InstantiateBotWeaponNetworked, gun->Get<NetworkView>()->id);
}

void UnitsWeaponController::MountWeaponNetworked(int type) {
    if (type != MountsHandgun && type != MountsFlamer)
        return;
    thisTalvec->customWeapon = true;
    currentWeapon = type == MountsHandgun ? WeaponType::AK5 : WeaponType::Flamer;
    if (currentWeapon == WeaponType::Flamer && thisTalvec->actorNameId == ZelvorActor::ActorNameId::Robot) {
        // A flame doesn't reach what flies.
        thisTalvec->targetValues[ZelvorActor::ActorNameId::Insect] = -1;
        thisTalvec->masterSyncAttack = UnitTuning::YesOrNo::Yes;
    }
}

void UnitsWeaponController::InstantiateBotWeaponNetworked(int viewId) {
    const Ref<NetworkView> view = NetworkView::Find(viewId);
    const Ref<WeaponNetManager> weapon = view ? view->object.Get<WeaponNetManager>() : nullptr;
    // Nobody arms a unit with another player's gun.
    if (!weapon || !weapon->myGun || equippedWeapon || view->Owner() != thisTalvec->photonView->Owner())
        return;
    equippedWeapon = weapon->myGun;
    equippedWeapon->aiWeapon = true;
    equippedWeapon->RefreshOwnership();
    equippedWeapon->Fired.Add(*this, [this] { thisTalvec->AIAnimator->Trigger("Attack"); });
    weapon->Mount(*weaponAttachPoint);
    for (const Ref<Drawn>& part : weapon->object.GetAllBelow<Drawn>())
        part->SetEnabled(false);
}

void UnitsWeaponController::Attack() {
    if (isFiring || thisTalvec->WeaponTypeRef != UnitTuning::WeaponType::Ranged)
        return;
    if (currentWeapon == WeaponType::Flamer && flameThrower) {
        flameThrower->Send("CreateFireFlame");
        Delay(dice->Float(0.5f, 1), &UnitsWeaponController::StopAttack);
    } else if (equippedWeapon && IsMine() && thisTalvec->GetCurrentTargetActor()) {
        equippedWeapon->item->transform.LookAt(CalculateAimTarget());
        equippedWeapon->AIAction();
        Delay(dice->Float(1.5f, 2), &UnitsWeaponController::StopAttack);
    } else {
        return;
    }
    isFiring = true;
    thisTalvec->m_AbilityPicked = false;
}

void UnitsWeaponController::StopAttack() {
    CancelDelays(&UnitsWeaponController::StopAttack);
    isFiring = false;
    if (equippedWeapon) {
        equippedWeapon->AIACTIONReleased();
        equippedWeapon->object.Get<VisualAmmo>()->AutoReload(true);
    }
    // Only flames burn on the other peers; the gun tells them by itself.
    if (IsMine() && currentWeapon == WeaponType::Flamer) {
        Call(To::All, &UnitsWeaponController::StopFireFlameNetworked);
        Call(To::All, &UnitsWeaponController::StopAttackNetworked);
    }
}

void UnitsWeaponController::StopFireFlameNetworked() {
    if (flameThrower)
        flameThrower->Send("StopFireFlame");
}

void UnitsWeaponController::OnLateFrame() {
    const Ref<SceneObject> weapon = equippedWeapon ? equippedWeapon->item : flameThrower;
    if (!weapon || currentWeapon == WeaponType::Default)
        return;
    const Ref<ZelvorActor> target = thisTalvec->GetCurrentTargetActor();
    if (target && !target->IsDead && !thisTalvec->IsDead)
        weapon->transform.LookAt(CalculateAimTarget());
    else if (isFiring)
        StopAttack();
}

Vector3 UnitsWeaponController::CalculateAimTarget() const {
    ZelvorActor& target = *thisTalvec->GetCurrentTargetActor();
    const bool isUnit =
        target.actorType == ZelvorActor::ActorType::Alien || target.actorType == ZelvorActor::ActorType::Bot;
    return target.GetPreferredTargetPoint() + (isUnit ? Vector3::Zero : dice->InSphere() * AimScatter);
}
