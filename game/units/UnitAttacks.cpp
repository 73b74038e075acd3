/*
 * Times a unit's attacks and carries them out. `AttackWhenReady` lets the timer run while the
 * target is in reach, and `Attack` starts a blow once the timer is full and the aim is right, on
 * each peer for itself or for all by the master's call. `Begin` picks the blow and plays it, and
 * `Deliver` later does the harm, with a bite, a pooled projectile or a shell that the peers share.
 * `GoOn` ends the attack when its time is up and changes between near and far weapons.
 */
#include "game/units/UnitAttacks.h"

#include <utility>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/MatchForUnits.h"
#include "game/units/TalvecAICombatManager.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/TalvecAIObjectPool.h"
#include "game/units/TalvecAIProjectile.h"
#include "game/units/Targets.h"
#include "game/units/UnitDefence.h"
#include "game/units/UnitMovement.h"
#include "game/units/UnitReactions.h"
#include "game/units/UnitSupport.h"
#include "game/units/shells/ExplosiveProjectile.h"
#include "game/units/shells/Lob.h"

void UnitAttacks::Describe(ClassOf<UnitAttacks>& it) {
    it.Remote("AttackNetworked", &UnitAttacks::AttackNetworked, From::Master);
    it.Remote("SpawnProjectileToAllPlayers", &UnitAttacks::SpawnProjectileToAllPlayers, From::Master);
}

void UnitAttacks::OnCreated() {
    unit = object.Get<TalvecAISystem>();
}

// The ranged distance counts only for a unit with both weapon types that is shooting now. One that
// can only shoot stops at `AttackDistance`, too.
float UnitAttacks::Range() const {
    const bool shootsNow = unit->EnableBothWeaponTypes == UnitTuning::YesOrNo::Yes &&
                           unit->WeaponTypeRef == UnitTuning::WeaponType::Ranged;
    return shootsNow ? unit->RangedAttackDistance : unit->AttackDistance;
}

// Measured to the edge of the target's outline and along the ground, so that big targets are not
// too far away. Height is checked apart from it.
float UnitAttacks::Gap() const {
    const Vector3 here = transform.Position();
    return (unit->TargetOutline().NearestTo(here) - here).Flat().Length();
}

float UnitAttacks::StrikingGap() const {
    // Well within its reach, so that a step of the target doesn't make the blow miss. Players are to see more
    // of it than its jaws, and no fist through a windscreen; small ones have to be in reach of the tracks.
    constexpr float ShareOfReach = 0.7f, ShareBeforeEyes = 0.8f;
    using enum ZelvorActor::ActorType;
    const Ref<ZelvorActor> target = unit->GetCurrentTargetActor();
    const bool hasEyes =
        target && (target->actorType == Player ||
                   (target->actorType == Vehicle && unit->actorSize != ZelvorActor::ActorSize::Small));
    // With an `AttackDistance` of 3, it stops at 2.1 before most targets and at 2.4 before those
    // with eyes.
    return unit->AttackDistance * (hasEyes ? ShareBeforeEyes : ShareOfReach);
}

bool UnitAttacks::IsInReach() const {
    // The ways end a little short of a building, and so does the walk of one who stops at its range.
    constexpr float ShortOfWalls = 2;
    if (!unit->CurrentTarget)
        return false;
    if (unit->WeaponTypeRef == UnitTuning::WeaponType::Melee)
        return Gap() <= unit->AttackDistance;
    // With an `AttackDistance` of 10 and a ranged one of 11, it may shoot up to 12 away.
    return Gap() <= std::max(unit->RangedAttackDistance, Range() + ShortOfWalls);
}

void UnitAttacks::GoOn() {
    if (unit->Attacking && (attackLeft -= FrameTime()) <= 0)
        End();
    if (unit->EnableBothWeaponTypes == UnitTuning::YesOrNo::Yes)
        SwitchWeapons();
}

void UnitAttacks::AttackWhenReady() {
    constexpr float SecondsAfterArrival = 0.25f;
    const bool strikes = unit->WeaponTypeRef == UnitTuning::WeaponType::Melee;
    // A long way to what is near means that a wall is in between.
    const auto isCutOff = [&] {
        const Agent& agent = *unit->m_NavMeshAgent;
        // With a stopping distance of 2 and an `AttackDistance` of 3, a way longer than 6 counts
        // as cut off.
        return unit->m_NavMeshAgent->RemainingDistance() > agent.stoppingDistance + unit->AttackDistance + 1;
    };
    if (!IsInReach() || (strikes && isCutOff())) {
        // Set again for as long as it is out of reach, so that the blow comes a quarter of a
        // second after it arrives: with an `AttackSpeed` of 2, the timer waits at 1.75.
        if (strikes && unit->AttackOnArrival == UnitTuning::EnableDisable::Enabled)
            unit->AttackTimer = unit->AttackSpeed - SecondsAfterArrival;
        return;
    }
    // The timer stands still while it walks, so it does not strike in passing.
    if (unit->movement->IsMoving() && !unit->movement->HasArrived())
        return;
    // Before the timer moves on, since the warning is given only while that is at 0.
    ThreatenAtFirst();
    unit->AttackTimer += FrameTime();
    Attack();
}

// Once for each new target, and not by those that strike so fast that the warning would hold no
// time.
void UnitAttacks::ThreatenAtFirst() {
    constexpr float LongWait = 1.5f;
    if (unit->AttackTimer > 0 || unit->AttackSpeed < LongWait || threatened == unit->CurrentTarget)
        return;
    threatened = unit->CurrentTarget;
    unit->AIAnimator->Trigger("Warning");
}

void UnitAttacks::Attack() {
    if (unit->AttackTimer < unit->AttackSpeed || !unit->CurrentTarget || unit->Attacking || !IsAimed())
        return;
    // Emptied before the unit may turn on somebody else, so that it waits anew in either case.
    unit->AttackTimer = 0;
    if (unit->reactions->TurnOnAttackers())
        return;
    // The next wait is drawn anew: with bounds of 2 and 3, it is 2 or 3 seconds and up to five
    // tenths more.
    unit->AttackSpeed =
        static_cast<float>(dice->Int(unit->MinimumAttackSpeed, unit->MaximumAttackSpeed + 1)) +
        static_cast<float>(dice->Int(0, 6)) / 10;
    // When the master sets the pace, the other peers have emptied their timers as well, but begin
    // only with its call.
    if (unit->masterSyncAttack == UnitTuning::YesOrNo::No)
        Begin();
    else if (network->Room().IsMaster())
        Call(To::All, &UnitAttacks::AttackNetworked);
}

bool UnitAttacks::IsAimed() {
    if (unit->WeaponTypeRef == UnitTuning::WeaponType::Both || !IsInReach())
        return false;
    if (unit->WeaponTypeRef == UnitTuning::WeaponType::Ranged)
        return !unit->TargetObstructed && unit->TargetAngle() <= unit->MaxFiringAngle;
    // A target above its reach costs it the whole wait, so it does not strike the moment that one
    // comes down.
    if (unit->TargetHeight() > unit->AttackHeight) {
        unit->AttackTimer = 0;
        return false;
    }
    return unit->TargetAngle() <= unit->MaxDamageAngle;
}

// It may have died here while the call was under way.
void UnitAttacks::AttackNetworked() {
    if (!unit->IsDead)
        Begin();
}

void UnitAttacks::Begin() {
    // First, since the animation below needs the index picked here. The animator counts from 1, so
    // index 0 becomes 1.
    PickAttack();
    if (unit->defence)
        unit->defence->RollOdds();
    // Whoever bites such a gate counts as stuck, or a wave would wait for its fall.
    if (!IsLeftBehind(unit->CurrentTarget))
        unit->movement->RefreshStanding();
    unit->Attacking = true;
    attackLeft = unit->AttackLength;

    Animator& animator = *unit->AIAnimator;
    // A flinch still waiting to play would cut into the attack.
    animator.ResetTrigger("Hit");
    animator.Set("Attack Index", unit->CurrentAnimationIndex + 1);
    animator.Set("Attacking", true);
    animator.Trigger("Attack");
    // `Deliver` does nothing for such a weapon, so the event comes here and not with the blow.
    if (unit->customWeapon)
        unit->OnAttackEvent.Raise();
}

void UnitAttacks::PickAttack() {
    constexpr int MostPicks = 4;
    if (unit->WeaponTypeRef == UnitTuning::WeaponType::Melee) {
        blow = TalvecAICombatManager::GenerateMeleeAttack(unit->MeleeAttacks);
        unit->CurrentAnimationIndex = blow.AttackAnimaition;
        return;
    }
    if (unit->support && unit->support->Pick())
        return;
    // Kept for the blow, in case the target is gone by then.
    if (const Ref<ZelvorActor> target = unit->GetCurrentTargetActor())
        aimPoint = AimPointOf(*target);
    // An ability that was never shot stays for three more picks and gives way at the fourth. One
    // that was shot is replaced at once.
    if (unit->m_AbilityPicked && ++abilityPickedCounter < MostPicks)
        return;
    abilityPickedCounter = 0;
    TalvecAICombatManager::GenerateOffensiveAbility(*unit);
    unit->m_AbilityPicked = true;
}

void UnitAttacks::End() {
    unit->Attacking = false;
    unit->AIAnimator->Set("Attacking", false);
}

// Takes back a blow that has begun or is about to. The waiting trigger goes too, or its animation
// would still play afterwards.
void UnitAttacks::Cancel() {
    End();
    unit->AttackTimer = 0;
    unit->AIAnimator->ResetTrigger("Attack");
}

void UnitAttacks::SwitchWeapons() {
    using Weapon = UnitTuning::WeaponType;
    constexpr float SecondsUntilNextTry = 4;
    switchDelay -= FrameTime();
    if (switchDelay > 0 || unit->Attacking || !unit->IsInCombat() || !unit->CurrentTarget)
        return;
    const bool isFar = Gap() > unit->SwitchWeaponTypesDistance;
    const Weapon wanted = isFar ? Weapon::Ranged : Weapon::Melee;
    if (wanted == unit->WeaponTypeRef)
        return;
    // A shooter that can't walk to its near target keeps shooting, and asks again only after 4
    // seconds.
    if (!isFar && unit->WeaponTypeRef == Weapon::Ranged &&
        !unit->TalvecDetectionComponent->CanReachTarget(unit->CurrentTarget, true)) {
        switchDelay = SecondsUntilNextTry;
        return;
    }
    // Before the weapon changes, so that no blow begun with the old one is delivered with the new.
    Cancel();
    unit->WeaponTypeRef = wanted;
    unit->TargetObstructed = false;
    // After the weapon is set, since `Range` goes by it.
    unit->m_NavMeshAgent->stoppingDistance = Range();
    unit->AIAnimator->Set("Weapon Type State", isFar ? 1 : 0);
    switchDelay = unit->SwitchWeaponTypesCooldown;
}

// ---- The moment of the blow

void UnitAttacks::Deliver() {
    if (unit->IsDead || unit->customWeapon)
        return;
    if (unit->WeaponTypeRef == UnitTuning::WeaponType::Melee)
        SendTalvecDamage();
    else if (unit->WeaponTypeRef == UnitTuning::WeaponType::Ranged)
        CreateTalvecProjectile();
}

// The events are raised on each peer that gets here, but only the owner deals the damage, or it
// would count once for every copy.
void UnitAttacks::SendTalvecDamage() {
    constexpr float ForceOnOthers = 100;
    const Ref<ZelvorActor> target = unit->GetCurrentTargetActor();
    if (!target || !unit->m_NavMeshAgent->IsOn())
        return;
    unit->OnAttackEvent.Raise();
    if (IsInReach() && unit->TargetHeight() <= unit->AttackHeight &&
        unit->TargetAngle() <= unit->MaxDamageAngle) {
        const float force =
            target->talvecRef ? static_cast<float>(unit->SentRagdollForceAmount) : ForceOnOthers;
        unit->OnDoDamageEvent.Raise();
        // Last, since the blow that ends the match takes the unit away.
        if (IsMine())
            ArmourOf(*target).TakeDamage(GetDamageAmount(), DamageType::Melee, force, object, object);
    }
}

// The critical factor comes first, then the bonus, and the upgrade is added last and unmultiplied.
// A blow of 8 with a factor of 2, a bonus of 0.25 and an upgrade of 3 goes from 8 to 16, 20 and
// 23.
int UnitAttacks::GetDamageAmount() const {
    int damage = unit->RandomizeDamageRef == UnitTuning::YesOrNo::Yes
                     ? dice->Int(blow.MinDamage, blow.MaxDamage)
                     : blow.MinDamage;
    if (GenerateCritOdds())
        damage = RoundToEven(static_cast<float>(damage) * unit->CritMultiplier);
    const Ref<UpgradeController> upgrades = object.Get<UpgradeController>();
    return WithBonus(damage) + (upgrades ? upgrades->upgradedMeleeDamage : 0);
}

int UnitAttacks::WithBonus(int damage) const {
    return RoundToEven(static_cast<float>(damage) * (1 + unit->damageBonus));
}

int UnitAttacks::ShotDamage(int plain) const {
    const Ref<UpgradeController> upgrades = object.Get<UpgradeController>();
    return WithBonus(plain) + (upgrades ? upgrades->upgradedDamage : 0);
}

bool UnitAttacks::GenerateCritOdds() const {
    return unit->UseCriticalHits == UnitTuning::YesOrNo::Yes && dice->Int(0, 101) <= unit->CritChance;
}

void UnitAttacks::CreateTalvecProjectile() {
    // A support ability goes first and takes the place of the shot.
    if (unit->support && unit->support->Cast())
        return;
    if (const Ref<ZelvorActor> target = unit->GetCurrentTargetActor())
        aimPoint = AimPointOf(*target);
    // One pick gives one shot: `ShootAt` clears the flag, and without a new pick nothing leaves
    // the muzzle.
    if (unit->m_AbilityPicked)
        ShootAt(aimPoint);
}

void UnitAttacks::ShootAt(Vector3 point) {
    unit->m_AbilityPicked = false;
    const TalvecAIAbility& ability = unit->m_TalvecAIAbility;
    Vector3 muzzle = unit->RangedAttackTransform->transform.Position();
    // Every other shot leaves from the mirrored side: a muzzle at 0.5 to the right in the unit's
    // own space goes to 0.5 to the left.
    if (unit->hasTwinGuns && std::exchange(isOtherGunsTurn, !isOtherGunsTurn))
        muzzle = transform.PointToWorld(transform.PointToLocal(muzzle).Scaled({-1, 1, 1}));
    if (!ability.projectile) {
        Lob(muzzle, point);
        return;
    }
    TalvecAIObjectPool::Spawn(*ability.projectile, muzzle, Quaternion::Look(point - muzzle))
        ->Get<TalvecAIProjectile>()
        ->Launch(*unit, ShotDamage(ability.damage));
    // Only the flash moves to the visible bone. The projectile keeps the muzzle computed above.
    ShowShot(AsSeen(muzzle), point - muzzle);
}

Vector3 UnitAttacks::AsSeen(Vector3 muzzle) {
    const Ref<Skeleton> skeleton = unit->muzzleBone.empty() ? nullptr : object.GetBelow<Skeleton>();
    const Ref<Drawn> model = skeleton ? skeleton->object.Get<Drawn>() : nullptr;
    // The bone counts only while the model is seen. Otherwise the plain muzzle has to do.
    return model && model->IsSeen() ? skeleton->Position(skeleton->Find(unit->muzzleBone)) : muzzle;
}

void UnitAttacks::Lob(Vector3 muzzle, Vector3 point) {
    // Only the master creates the shell, or there would be one from each peer.
    if (!network->Room().IsMaster())
        return;
    const char* name = unit->actorType == ZelvorActor::ActorType::Bot              ? "ParabolicProjectileTank"
                       : unit->actorNameId == ZelvorActor::ActorNameId::Ingenalvus ? "CorruptedProjectile"
                                                                                   : "ParabolicProjectile";
    const Vector3 velocity = ShellVelocity(muzzle, point);
    const Ref<SceneObject> shell =
        network->Create(name, muzzle, Quaternion::Look(velocity), OwnedBy::Room, {velocity});
    // The shell knows neither who fired it nor what that unit adds to its damage, so each peer is
    // told to fill that in on its own copy.
    Call(To::All, &UnitAttacks::SpawnProjectileToAllPlayers, ViewIdOf(shell));
}

void UnitAttacks::SpawnProjectileToAllPlayers(int id) {
    const Ref<ZelvorActor> actor = ZelvorActor::Find(id);
    // An id that finds no shell here is passed over, such as the 0 for an object without a view.
    const Ref<ExplosiveProjectile> shell = actor ? actor->object.Get<ExplosiveProjectile>() : nullptr;
    if (!shell)
        return;
    shell->instigator = object;
    // Builds on the damage that the shell already has, so it must run once for each shell: 50 with
    // a bonus of 0.2 and an upgrade of 5 becomes 65.
    shell->damage = static_cast<float>(ShotDamage(Truncate(shell->damage)));
    ShowShot(unit->RangedAttackTransform->transform.Position(), shell->transform.Forward());
}

void UnitAttacks::ShowShot(Vector3 muzzle, Vector3 direction) {
    constexpr float CastSeconds = 2;
    if (const Ref<SceneObject> cast = unit->m_TalvecAIAbility.castEffect)
        TalvecAIObjectPool::SpawnEffect(*cast, muzzle, Quaternion::Look(direction), CastSeconds);
    // Raised even when the ability has no effect to show.
    unit->OnAttackEvent.Raise();
}
