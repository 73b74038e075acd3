/*
 * Aims the gun in each frame that has something to shoot at, and times the shots. Outside a
 * barrage, OnFrame counts down to Decide, which starts a burst of direct shots or a single lobbed
 * shell; in a barrage a second timer fires the shells and Decide is not asked. Goal and Lobs are
 * worked out anew at each use, so aim and kind of shot follow the target and the siege state at
 * once.
 */
#include "game/units/tanks/TankTurretController.h"

#include "engine/animation/TurretAim.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/orders/ControllableAbility.h"
#include "game/actors/turrets/TurretEffectsController.h"
#include "game/units/TalvecAICombatManager.h"
#include "game/units/Targets.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitGait.h"
#include "game/units/shells/Lob.h"

void TankTurretController::Describe(ClassOf<TankTurretController>& it) {
    it.Field("damage", &TankTurretController::damage);
    it.Field("fireFrequency", &TankTurretController::fireFrequency);
    it.Field("detectionFrequency", &TankTurretController::detectionFrequency);
    it.Field("siegeDetectionFrequency", &TankTurretController::siegeDetectionFrequency);
    it.Field("fireRange", &TankTurretController::fireRange);
    it.Field("isProjectileExplosive", &TankTurretController::isProjectileExplosive);
    it.Remote("NetworkRunningBarrage", &TankTurretController::NetworkRunningBarrage, From::Owner);
}

void TankTurretController::OnFirstFrame() {
    talvecComponent = object.Get<TalvecAISystem>();
    tankAbility = object.Get<ControllableAbility>();
    turret = object.Get<TurretAim>();
    turretController = object.Get<TurretEffectsController>();
    turretController->isProjectileExplosive = isProjectileExplosive;
    turretController->Fired.Add(*this, &TankTurretController::Recoil);
    talvecComponent->OnAttackEvent.Add(*this, &TankTurretController::Recoil);
    counter = detectionFrequency;
    // The order for a barrage reaches only the peers that are there when it is given, so a
    // newcomer is told of a running one here.
    talvecComponent->NewcomerArrived.Add(*this, [this](int player) {
        if (barrageMode)
            Call(Receivers::Player(player), &TankTurretController::NetworkRunningBarrage, barrageTarget);
    });
}

void TankTurretController::OnFrame() {
    TalvecAISystem& tank = *talvecComponent;
    if (tank.IsDead || tank.isPosessed || !tank.MayAct() || (!barrageMode && !tank.CurrentTarget)) {
        StopShooting();
        // A dug-in tank without a target keeps its last aim, so the gun stays raised; one that can
        // drive lets go of it.
        if (!tank.IsDead && !tankAbility->AbilityOn)
            turret->point.reset();
        return;
    }
    turret->point = GetTargetPosition();
    turretController->holdsFire = !turret->IsAimed(4);
    if (!barrageMode) {
        if ((counter -= FrameTime()) <= 0)
            Decide();
        return;
    }
    StopShooting();
    // BarrageMode leaves this timer alone, so a new place doesn't bring the next shell any sooner.
    if ((barrageTimer -= FrameTime()) <= 0) {
        barrageTimer = siegeDetectionFrequency;
        FireParabolic();
    }
}

void TankTurretController::Recoil() {
    constexpr float Kick = 0.55f, RockingSpeed = 45;
    // The rest is read only when the gun is fully back. A second shot during the return would
    // otherwise take the kicked place for the rest, and the gun would creep backwards.
    if (gunBack <= 0)
        gunRest = turret->elevationPart->transform.LocalPosition();
    gunBack = Kick;
    object.Get<UnitGait>()->Rock(turret->elevationPart->transform.Rotation() * -turret->barrel, RockingSpeed);
}

void TankTurretController::OnLateFrame() {
    constexpr float ReturnSpeed = 0.7f;
    if (gunBack <= 0)
        return;
    // From 0.55 at 0.7 a second, the return takes about 0.8 s. The frame that reaches 0 still sets
    // the position, which puts the gun exactly at its rest.
    gunBack = std::max(gunBack - ReturnSpeed * FrameTime(), 0.0f);
    Transform& gun = turret->elevationPart->transform;
    gun.SetLocalPosition(gunRest - gun.LocalRotation() * turret->barrel * gunBack);
}

void TankTurretController::Decide() {
    counter = tankAbility->AbilityOn ? siegeDetectionFrequency : detectionFrequency;
    // A shell goes over what is in between; the unit's own look along its arc says where it doesn't.
    obstructed = Lobs() ? talvecComponent->TargetObstructed : IsLineBlocked();
    // A burst that is running fails the first test and is stopped, so bursts and pauses take
    // turns: with a detectionFrequency of 1 it fires for one second and rests for the next. A
    // lobbed shell leaves isFiring false, so each decision can send one.
    if (!isFiring && !obstructed && Distance(Goal(), transform.Position()) < fireRange)
        Shoot();
    else
        StopShooting();
}

void TankTurretController::Shoot() {
    constexpr float SecondsToRaiseTheGun = 1;
    if (Lobs()) {
        Delay(SecondsToRaiseTheGun, &TankTurretController::FireParabolic);
        return;
    }
    isFiring = true;
    turretController->damage = talvecComponent->attacks->ShotDamage(damage);
    turretController->singleShot.interval = fireFrequency;
    turretController->Fire();
}

void TankTurretController::StopShooting() {
    isFiring = false;
    turretController->Stop();
}

// Asks again for life and target, since Shoot calls it a second late and either may be gone by
// then.
void TankTurretController::FireParabolic() {
    TalvecAISystem& tank = *talvecComponent;
    if (tank.IsDead || (!barrageMode && !tank.CurrentTarget))
        return;
    TalvecAICombatManager::GenerateOffensiveAbility(tank);
    tank.attacks->ShootAt(Goal());
}

Vector3 TankTurretController::Goal() const {
    if (barrageMode)
        return barrageTarget;
    const Ref<ZelvorActor> target = talvecComponent->GetCurrentTargetActor();
    return target ? AimPointOf(*target) : transform.PointToWorld({0, 1.5f, 30});
}

bool TankTurretController::Lobs() const {
    constexpr float DirectWithin = 20;
    // Dug in, it lobs at a target 70 m away but shoots directly at one 15 m away.
    return barrageMode || (tankAbility->AbilityOn && Distance(Goal(), transform.Position()) > DirectWithin);
}

Vector3 TankTurretController::GetTargetPosition() const {
    const Vector3 muzzle = talvecComponent->RangedAttackTransform->transform.Position();
    // For a shell this is a point 100 m along the direction of launch, not the goal itself, so the
    // barrel rises to the arc.
    return Lobs() ? muzzle + ShellVelocity(muzzle, Goal()).Normalized() * 100 : Goal();
}

bool TankTurretController::IsLineBlocked() const {
    const Vector3 from = talvecComponent->HeadTransform->transform.Position(), way = Goal() - from;
    const std::optional<Hit> hit =
        physics->Ray(from, way.Normalized(), way.Length(), LayersForRays, Triggers::Skip);
    const Ref<ZelvorActor> met = hit ? ZelvorActor::Of(hit->collider->object) : nullptr;
    // Whatever the ray meets first blocks the line unless it is an enemy, be it the target or
    // another. A ray that meets nothing is free.
    return hit && !(met && IsEnemyOf(*talvecComponent, *met));
}

void TankTurretController::BarrageMode(Vector3 point) {
    barrageMode = true;
    barrageTarget = point;
}

void TankTurretController::NetworkRunningBarrage(Vector3 point) {
    if (IsPlausible(point))
        BarrageMode(point);
}

void TankTurretController::StopBarrageMode() {
    barrageMode = false;
    barrageTimer = siegeDetectionFrequency;
}
