/*
 * Gives the missile turret its own answers to the purchases and damage research that
 * UpgradeController handles, and opts into upgrade levels.
 */
#pragma once

#include "game/actors/upgrades/UpgradeController.h"

/// Upgrades of the missile turret.
class SamUpgradeController : public UpgradeController {
public:
    static void Describe(ClassOf<SamUpgradeController>& it) { it.Inherits<UpgradeController>(); }

private:
    void ApplyUpgrade(const UpgradeData& data) override;
    void ApplyDamageResearch(float share) override;
    bool HasLevels() const override { return true; }
};
