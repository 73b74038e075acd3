#pragma once

#include "game/actors/upgrades/ActorsUpgradeController.h"

/// Research for the mech, and its cockpit.
class MechUpgradeController : public ActorsUpgradeController {
public:
    static void Describe(ClassOf<MechUpgradeController>& it) { it.Inherits<ActorsUpgradeController>(); }

private:
    void ApplyUpgrade(const UpgradeData& data) override;
};
