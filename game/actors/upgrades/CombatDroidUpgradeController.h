#pragma once

#include "game/actors/upgrades/UpgradeController.h"

/// Armour and other weapons for the droid.
class CombatDroidUpgradeController : public UpgradeController {
public:
    static void Describe(ClassOf<CombatDroidUpgradeController>& it) { it.Inherits<UpgradeController>(); }

private:
    void ApplyUpgrade(const UpgradeData& data) override;
};
