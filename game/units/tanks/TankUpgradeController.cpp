/*
 * Works out the damage that research adds, as a share of the turret's own.
 */
#include "game/units/tanks/TankUpgradeController.h"

#include "engine/maths/Numbers.h"
#include "game/units/tanks/TankTurretController.h"

void TankUpgradeController::ApplyDamageResearch(float share) {
    upgradedDamage = Truncate(share * static_cast<float>(object.Get<TankTurretController>()->damage));
}
