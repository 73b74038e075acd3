#include "game/actors/upgrades/CombatDroidUpgradeController.h"

#include "game/actors/visuals/ActorVisualStatus.h"

void CombatDroidUpgradeController::ApplyUpgrade(const UpgradeData& data) {
    if (data.upgradeType == UpgradeList::TalvecArmour) {
        MultiplyHealth(2);
        object.Get<ActorVisualStatus>()->SetArmour();
    }
    // TODO weapons
}
