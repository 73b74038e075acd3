/*
 * Changes the launcher and its aim directly, each purchase building on the value the last one
 * left. Research leaves the launcher's damage alone and sets a bonus that is added at launch.
 */
#include "game/actors/upgrades/SamUpgradeController.h"

#include "engine/animation/TurretAim.h"
#include "engine/maths/Numbers.h"
#include "game/actors/turrets/VRSamComtroller.h"

void SamUpgradeController::ApplyUpgrade(const UpgradeData& data) {
    VRSamComtroller& launcher = *object.Get<VRSamComtroller>();
    switch (data.upgradeType) {
        case UpgradeList::FasterTurnRateL1:
            object.Get<TurretAim>()->headingSpeed *= data.statMultiplier;
            object.Get<TurretAim>()->elevationSpeed *= data.statMultiplier;
            break;
        case UpgradeList::FasterFireRateL1:
            launcher.detectionFrequency /= data.statMultiplier;
            break;
        case UpgradeList::LongerRangeL1:
            // A fixed factor, whatever the multiplier says: two levels make 2.25 times the radius.
            launcher.detectionRadius *= 1.5f;
            break;
        case UpgradeList::ReinforcedArmorL1:
            MultiplyHealth(Truncate(data.statMultiplier));
            break;
        default:
            break;
    }
}

void SamUpgradeController::ApplyDamageResearch(float share) {
    // A new share replaces the old bonus: with a damage of 40, 0.25 gives 10 and a later 0.5 gives
    // 20, not 30.
    upgradedDamage = Truncate(share * float(object.Get<VRSamComtroller>()->damage));
}
