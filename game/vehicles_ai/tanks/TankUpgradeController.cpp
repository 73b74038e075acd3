/*
 * Works out the upgraded damage from the turret's base damage, cutting off the fraction.
 */
#include "game/vehicles_ai/tanks/TankUpgradeController.h"

#include "engine/maths/Numbers.h"
#include "game/vehicles_ai/tanks/TankTurretController.h"

// The result always starts from the turret's own damage, so repeated calls replace each other
// instead of adding up: a share of 1.25 on 30 gives 37.5, kept as 37.
void TankUpgradeController::ApplyDamageResearch(float share) {
    upgradedDamage = Truncate(share * static_cast<float>(object.Get<TankTurretController>()->damage));
}
