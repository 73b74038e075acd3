/*
 * Arms a unit and runs its bursts of fire. MountWeapon, on the owner, announces the kind of weapon
 * through a buffered call and, for the handgun, the networked gun to take up. After that the
 * unit's attack event starts a burst, a delayed StopAttack ends it, and the late frame keeps the
 * gun aimed or breaks the burst off once the fight is over. currentWeapon tells what was
 * announced, flameThrower and equippedWeapon tell what has arrived, and isFiring keeps bursts from
 * overlapping.
 */
#include "game/weapons/units/UnitsWeaponController.h"

#include "engine/animation/Animator.h"
#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/flames/FlameThrower.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

constexpr const char* HandgunTemplate = "AK5_HandGun_weapon2";
// As they travel.
constexpr int MountsFlamer = 0, MountsHandgun = 1;
/// Metres by which a unit misses what is no unit, at most.
constexpr float AimScatter = 0.6f;
// Seconds of a burst at most; it may be half a second shorter.
constexpr float HandgunBurst = 2, FlameBurst = 1;

}  // namespace

void UnitsWeaponController::Describe(ClassOf<UnitsWeaponController>& it) {
    it.Field("weaponAttachPoint", &UnitsWeaponController::weaponAttachPoint);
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

void UnitsWeaponController::MountWeapon(WeaponType weapon) {
    if (!IsMine() || weapon == WeaponType::Default || currentWeapon != WeaponType::Default)
        return;
    // Default has been turned away above, so whatever isn't the AK5 travels as the flamer.
    Call(To::AllBuffered, &UnitsWeaponController::MountWeaponNetworked,
         weapon == WeaponType::AK5 ? MountsHandgun : MountsFlamer);
    if (weapon != WeaponType::AK5)
        return;
    // Not in the call above, which a later owner would hear again.
    const Transform& place = weaponAttachPoint->transform;
    // The gun gets the same owner as the unit, the room if that is 0, because
    // InstantiateBotWeaponNetworked refuses a gun whose owner differs.
    const OwnedBy owner = thisTalvec->photonView->Owner() == 0 ? OwnedBy::Room : OwnedBy::Me;
    const Ref<SceneObject> gun = network->Create(HandgunTemplate, place.Position(), place.Rotation(), owner);
    // Only the id travels, so the gun has to be created first; each receiver looks up its own copy
    // by it.
    Call(To::AllBuffered, &UnitsWeaponController::InstantiateBotWeaponNetworked, gun->Get<NetworkView>()->id);
}

void UnitsWeaponController::MountWeaponNetworked(int type) {
    // Checked again on the receiving side: an unknown number or a second mounting leaves the unit
    // as it is.
    if ((type != MountsHandgun && type != MountsFlamer) || currentWeapon != WeaponType::Default)
        return;
    currentWeapon = type == MountsHandgun ? WeaponType::AK5 : WeaponType::Flamer;
    thisTalvec->customWeapon = true;
    thisTalvec->AttackLength = type == MountsHandgun ? HandgunBurst : FlameBurst;
    // The flamer needs no networked object: each receiver makes its own flame from the template.
    if (type == MountsFlamer)
        MountFlamer();
}

void UnitsWeaponController::MountFlamer() {
    constexpr float FlameReach = 9;
    const Ref<SceneObject> flame = Create(*Template("FlamethrowerDroid"), {.parent = weaponAttachPoint});
    flame->transform.SetLocalPlace({}, {}, Vector3::One);
    flameThrower = flame->Get<FlameThrower>();
    thisTalvec->RangedAttackDistance = FlameReach;
    // That is 7 metres for a reach of 9, so a target that backs off a little is still in the
    // flame.
    thisTalvec->AttackDistance = FlameReach - 2;
    // The agent holds a distance of its own, so a unit that is already fighting gets the new one
    // right here.
    if (thisTalvec->IsInCombat())
        thisTalvec->m_NavMeshAgent->stoppingDistance = thisTalvec->AttackDistance;
    if (thisTalvec->actorNameId != ZelvorActor::ActorNameId::Robot)
        return;
    // A flame doesn't reach what flies.
    thisTalvec->targetValues[ZelvorActor::ActorNameId::Insect] = -1;
    thisTalvec->masterSyncAttack = UnitTuning::YesOrNo::Yes;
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
    // The animation follows the gun's shots, not the start of the burst.
    equippedWeapon->Fired.Add(*this, [this] { thisTalvec->AIAnimator->Trigger("Attack"); });
    weapon->Mount(*weaponAttachPoint);
    for (const Ref<Drawn>& part : weapon->object.GetAllBelow<Drawn>())
        part->SetEnabled(false);
}

void UnitsWeaponController::Attack() {
    // Ownership isn't asked here: a flame starts wherever the event is raised, while the gun's
    // branch below is for the owner.
    if (isFiring || thisTalvec->WeaponTypeRef != UnitTuning::WeaponType::Ranged)
        return;
    if (flameThrower) {
        flameThrower->CreateFireFlame();
        Delay(FlameBurst - dice->Float(0, 0.5f), &UnitsWeaponController::StopAttack);
    } else if (equippedWeapon && IsMine() && thisTalvec->GetCurrentTargetActor()) {
        equippedWeapon->item->transform.LookAt(CalculateAimTarget());
        equippedWeapon->AIAction();
        // Bursts last 1.5 to 2 seconds with the gun, and 0.5 to 1 with the flame.
        Delay(HandgunBurst - dice->Float(0, 0.5f), &UnitsWeaponController::StopAttack);
    } else {
        // Nothing was fired, so isFiring stays false and the next attack may try again.
        return;
    }
    isFiring = true;
    thisTalvec->m_AbilityPicked = false;
}

void UnitsWeaponController::StopAttack() {
    // OnLateFrame may come here before the delay has run out. Left pending, it would cut the next
    // burst short: one planned for 2 seconds and broken off after 1 would still stop whatever
    // began in between.
    CancelDelays(&UnitsWeaponController::StopAttack);
    isFiring = false;
    if (equippedWeapon) {
        equippedWeapon->AIACTIONReleased();
        equippedWeapon->object.Get<VisualAmmo>()->AutoReload(true);
    }
    // Only flames burn on the other peers; the gun tells them by itself.
    if (IsMine() && currentWeapon == WeaponType::Flamer) {
        // The flame is put out by this call alone, on the owner as well. Elsewhere a StopAttack
        // only clears isFiring, and the flame burns on until the owner's call arrives.
        Call(To::All, &UnitsWeaponController::StopFireFlameNetworked);
        Call(To::All, &UnitsWeaponController::StopAttackNetworked);
    }
}

void UnitsWeaponController::StopFireFlameNetworked() {
    if (flameThrower)
        flameThrower->StopFireFlame();
}

void UnitsWeaponController::OnLateFrame() {
    if (currentWeapon == WeaponType::Default)
        return;
    // A flame keeps itself on the target.
    const Ref<ZelvorActor> target = thisTalvec->GetCurrentTargetActor();
    const bool fights = target && !target->IsDead && !thisTalvec->IsDead;
    // The gun follows the target between bursts as well, not just while it fires.
    if (fights && equippedWeapon)
        equippedWeapon->item->transform.LookAt(CalculateAimTarget());
    else if (!fights && isFiring)
        StopAttack();
}

// Needs a current target, which both callers make sure of. The scatter is drawn anew at each call,
// so the aim at a player wanders from frame to frame, while aliens and bots are aimed at exactly.
Vector3 UnitsWeaponController::CalculateAimTarget() const {
    ZelvorActor& target = *thisTalvec->GetCurrentTargetActor();
    const bool isUnit =
        target.actorType == ZelvorActor::ActorType::Alien || target.actorType == ZelvorActor::ActorType::Bot;
    return target.GetPreferredTargetPoint() + (isUnit ? Vector3::Zero : dice->InSphere() * AimScatter);
}
