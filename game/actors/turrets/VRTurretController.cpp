/*
 * Engage starts the gun or stops it, and the effects controller on the same object does the firing
 * in between. OnFrame looks after a running burst: a lost target ends it, a poor aim only
 * interrupts it.
 */
#include "game/actors/turrets/VRTurretController.h"

#include "engine/animation/TurretAim.h"
#include "game/actors/turrets/TurretEffectsController.h"

void VRTurretController::Describe(ClassOf<VRTurretController>& it) {
    it.Inherits<DefenceStructure>();
    it.Field("fireFrequency", &VRTurretController::fireFrequency);
    it.Field("firingRadius", &VRTurretController::firingRadius);
}

void VRTurretController::OnCreated() {
    DefenceStructure::OnCreated();
    constexpr float Recoil = 0.09f;
    turretController = object.Get<TurretEffectsController>();
    turretController->Fired.Add(*this, [this] { aim->Recoil(Recoil); });
}

void VRTurretController::OnFrame() {
    constexpr float AimedWithin = 3;
    DefenceStructure::OnFrame();
    if (isFiring && !target)
        StopShooting();
    // A gun that is off by 3 or more stays in its burst with isFiring still true, and goes on once
    // the aim is back.
    turretController->holdsFire = isFiring && !aim->IsAimed(AimedWithin);
}

bool VRTurretController::IsInReach(const ZelvorActor& enemy) const {
    return Distance(enemy.transform.Position(), transform.Position()) < firingRadius;
}

void VRTurretController::Engage() {
    if (!isFiring && target && IsInReach(*target))
        Shoot();
    else
        StopShooting();
}

void VRTurretController::Shoot() {
    isFiring = true;
    // Handed over at each start, so a change to damage or fireFrequency during a burst reaches the
    // effects controller with the next Shoot.
    turretController->damage = damage;
    turretController->singleShot.interval = fireFrequency;
    turretController->Fire();
}

void VRTurretController::StopShooting() {
    isFiring = false;
    turretController->Stop();
}
