/*
 * Switches on the parts that stand for an upgrade and enlarges the object with armour; nothing
 * here takes either back.
 */
#include "game/actors/upgrades/VisualUpgradeController.h"

void VisualUpgradeController::Part::Describe(ClassOf<Part>& it) {
    it.Field("upgradeType", &Part::upgradeType);
    it.Field("levels", &Part::levels);
}

void VisualUpgradeController::Describe(ClassOf<VisualUpgradeController>& it) {
    it.Field("upgradeableParts", &VisualUpgradeController::upgradeableParts);
    it.Field("armourGrowth", &VisualUpgradeController::armourGrowth);
}

void VisualUpgradeController::ApplyUpgrade(UpgradeController::UpgradeList upgrade, int level) const {
    for (const Part& part : upgradeableParts)
        if (part.upgradeType == upgrade && level < std::ssize(part.levels))
            part.levels[level]->SetActive(true);
    // Grows from the present size, so levels compound: with 1.1, two of them make 1.21.
    if (upgrade == UpgradeController::UpgradeList::ReinforcedArmorL1)
        transform.SetLocalScale(transform.LocalScale() * armourGrowth);
}
