#include "game/actors/upgrades/MechUpgradeController.h"

#include "game/vehicles_ai/vehicles/RideableMechController.h"

void MechUpgradeController::ApplyUpgrade(const UpgradeData& data) {
    if (data.upgradeType == UpgradeList::Drivable)
        object.Get<RideableMechController>()->SetMechAsRideable();
}
