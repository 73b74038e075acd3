#pragma once

#include "game/actors/upgrades/UpgradeController.h"

/// Lets a tank take research; that of damage counts for its direct shots.
class TankUpgradeController : public UpgradeController {
public:
    static void Describe(ClassOf<TankUpgradeController>& it) { it.Inherits<UpgradeController>(); }

private:
    void ApplyDamageResearch(float share) override;
};
