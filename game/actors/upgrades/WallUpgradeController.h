/*
 * Puts a permanent shield, with no turn, in the wall's place when that upgrade is applied; other
 * kinds have no effect here.
 */
#pragma once

#include "game/actors/upgrades/UpgradeController.h"

/// A shield in place of the wall.
class WallUpgradeController : public UpgradeController {
public:
    static void Describe(ClassOf<WallUpgradeController>& it) { it.Inherits<UpgradeController>(); }

private:
    void ApplyUpgrade(const UpgradeData& data) override {
        if (data.upgradeType == UpgradeList::WallShield)
            ReplaceBy("WallPermanentShield", 0);
    }
};
