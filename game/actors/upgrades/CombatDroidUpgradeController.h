#pragma once

#include "engine/scenery/Model.h"
#include "game/actors/upgrades/UpgradeController.h"

/// Armour for the droid, and one of two other weapons.
class CombatDroidUpgradeController : public UpgradeController {
public:
    static void Describe(ClassOf<CombatDroidUpgradeController>& it);

    /// Switched on when they are bought.
    Ref<Model> armourModel, flamerModel;

private:
    void ApplyUpgrade(const UpgradeData& data) override;
    bool IsRuledOut(UpgradeList kind) const override;
};
