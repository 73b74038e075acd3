#pragma once

#include "game/actors/upgrades/UpgradeController.h"

/// Upgrades of the gun turret. The first for faster turning makes it a rapid-fire gun.
class TurretUpgradeController : public UpgradeController {
public:
    static void Describe(ClassOf<TurretUpgradeController>& it) { it.Inherits<UpgradeController>(); }

private:
    void OnCreated() override;
    void ApplyUpgrade(const UpgradeData& data) override;
    void ApplyDamageResearch(float share) override;
    bool HasLevels() const override { return true; }

    /// Of a shot, without research.
    int initialDamage = 0;
};
