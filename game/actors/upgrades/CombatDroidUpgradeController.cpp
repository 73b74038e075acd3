/*
 * Applies what the droid has bought: armour doubles its health, and any other kind changes its
 * weapon. A model is switched on only where the template names one. The base class asks IsRuledOut
 * before it offers or finds a kind.
 */
#include "game/actors/upgrades/CombatDroidUpgradeController.h"

#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/weapons/units/UnitsWeaponController.h"

void CombatDroidUpgradeController::Describe(ClassOf<CombatDroidUpgradeController>& it) {
    it.Inherits<UpgradeController>();
    it.Field("armourModel", &CombatDroidUpgradeController::armourModel);
    it.Field("flamerModel", &CombatDroidUpgradeController::flamerModel);
}

void CombatDroidUpgradeController::ApplyUpgrade(const UpgradeData& data) {
    if (data.upgradeType == UpgradeList::TalvecFlamer && flamerModel)
        flamerModel->SetEnabled(true);
    if (data.upgradeType == UpgradeList::TalvecArmour && armourModel)
        armourModel->SetEnabled(true);

    if (data.upgradeType == UpgradeList::TalvecArmour) {
        MultiplyHealth(2);
        object.Get<ActorVisualStatus>()->SetArmour();
    } else if (const Ref<UnitsWeaponController> weapons = object.Get<UnitsWeaponController>()) {
        using enum UnitsWeaponController::WeaponType;
        // Whatever is neither armour nor flamer mounts the AK5.
        weapons->MountWeapon(data.upgradeType == UpgradeList::TalvecFlamer ? Flamer : AK5);
    }
}

bool CombatDroidUpgradeController::IsRuledOut(UpgradeList kind) const {
    using enum UpgradeList;
    // Armour rules out only itself, while either weapon, finished or still counting down, rules
    // out both. After the flamer, armour can still be had.
    return kind == TalvecArmour ? IsTaken(kind) : IsTaken(TalvecFlamer) || IsTaken(TalvecAK5);
}
