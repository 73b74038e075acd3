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
    turretController = object.Get<TurretEffectsController>();
}

void VRTurretController::OnFrame() {
    constexpr float AimedWithin = 3;
    DefenceStructure::OnFrame();
    if (isFiring && !target)
        StopShooting();
    turretController->holdsFire = isFiring && !aim->IsAimed(AimedWithin);
}

void VRTurretController::Engage() {
    if (!isFiring && target && Distance(target->transform.Position(), transform.Position()) < firingRadius)
        Shoot();
    else
        StopShooting();
}

void VRTurretController::Shoot() {
    isFiring = true;
    turretController->damage = damage;
    turretController->singleShot.interval = fireFrequency;
    turretController->Fire();
}

void VRTurretController::StopShooting() {
    isFiring = false;
    turretController->Stop();
}
