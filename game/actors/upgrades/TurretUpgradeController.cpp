/*
 * Applies upgrades to the gun turret, its aim and its effects controller. The turret's damage is
 * worked out from initialDamage each time, so research never piles up on itself, and a change of
 * that base has to be followed by ApplyDamageResearch.
 */
#include "game/actors/upgrades/TurretUpgradeController.h"

#include "engine/animation/TurretAim.h"
#include "engine/maths/Numbers.h"
#include "game/actors/turrets/TurretEffectsController.h"
#include "game/actors/turrets/VRTurretController.h"

void TurretUpgradeController::OnCreated() {
    UpgradeController::OnCreated();
    initialDamage = object.Get<VRTurretController>()->damage;
}

void TurretUpgradeController::ApplyUpgrade(const UpgradeData& data) {
    constexpr int RapidFireDamage = 5;
    constexpr auto RapidFire = TurretEffectsController::EffectType::Vulcan;
    VRTurretController& turret = *object.Get<VRTurretController>();
    switch (data.upgradeType) {
        case UpgradeList::FasterTurnRateL1: {
            // The exchange converts the gun and tells whether it had been converted before. Only
            // the first purchase uses the multiplier and goes on to the new radius and damage;
            // later ones just turn faster.
            const bool wasRapid = std::exchange(turret.turretController->effectType, RapidFire) == RapidFire;
            TurretAim& aim = *object.Get<TurretAim>();
            aim.headingSpeed *= wasRapid ? 1.5f : data.statMultiplier;
            aim.elevationSpeed *= wasRapid ? 1.5f : data.statMultiplier;
            if (wasRapid)
                break;
            turret.detectionRadius *= 0.75f;
            initialDamage = RapidFireDamage;
            // Brings the new base to the turret together with the research so far: a share of 0.5
            // gives 5 + 2 = 7.
            ApplyDamageResearch(GainFrom(appliedResearch).damage);
            break;
        }
        case UpgradeList::FasterFireRateL1:
            turret.fireFrequency /= data.statMultiplier;
            break;
        case UpgradeList::LongerRangeL1:
            // Adds the radius divided by the multiplier: with 2, a radius of 30 becomes 45.
            turret.detectionRadius += turret.detectionRadius / data.statMultiplier;
            turret.firingRadius += turret.firingRadius / data.statMultiplier;
            break;
        case UpgradeList::ReinforcedArmorL1:
            MultiplyHealth(Truncate(data.statMultiplier));
            break;
        default:
            break;
    }
}

void TurretUpgradeController::ApplyDamageResearch(float share) {
    object.Get<VRTurretController>()->damage = initialDamage + Truncate(share * float(initialDamage));
}
