/*
 * Replaces the bunker by a tower turned by 180, or multiplies its health by the whole part of the
 * multiplier.
 */
#include "game/actors/upgrades/BunkerUpgradeController.h"

#include "engine/maths/Numbers.h"

void BunkerUpgradeController::ApplyUpgrade(const UpgradeData& data) {
    if (data.upgradeType == UpgradeList::CannonTower)
        ReplaceBy("BunkerTower", 180);
    else if (data.upgradeType == UpgradeList::ReinforcedArmorL1)
        MultiplyHealth(Truncate(data.statMultiplier));
}
