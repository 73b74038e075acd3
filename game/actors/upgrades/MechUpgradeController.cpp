/*
 * Makes the mech rideable once Drivable is finished; other kinds change nothing here.
 */
#include "game/actors/upgrades/MechUpgradeController.h"

#include "game/vehicles/RideableMechController.h"

void MechUpgradeController::ApplyUpgrade(const UpgradeData& data) {
    if (data.upgradeType == UpgradeList::Drivable)
        object.Get<RideableMechController>()->SetMechAsRideable();
}
