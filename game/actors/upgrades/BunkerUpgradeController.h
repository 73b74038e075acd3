#pragma once

#include "game/actors/upgrades/UpgradeController.h"

/// Armour for the bunker, or a cannon tower in its place.
class BunkerUpgradeController : public UpgradeController {
public:
    static void Describe(ClassOf<BunkerUpgradeController>& it) { it.Inherits<UpgradeController>(); }

private:
    void ApplyUpgrade(const UpgradeData& data) override;
    bool HasLevels() const override { return true; }
};
