#pragma once

#include "game/actors/turrets/DefenceStructure.h"

class TurretEffectsController;

/// The gun turret. With an enemy in range it fires from one scan to the next, and rests until the one after.
class VRTurretController : public DefenceStructure {
public:
    static void Describe(ClassOf<VRTurretController>& it);

    /// Seconds between single shots.
    float fireFrequency = 1;
    /// It turns to what it detects, but fires only within this.
    float firingRadius = 30;

    /// On its object.
    Ref<TurretEffectsController> turretController;

    void Shoot();
    void StopShooting();

private:
    void OnCreated() override;
    void OnFrame() override;
    void Engage() override;
    bool IsInReach(const ZelvorActor& enemy) const override;
};
