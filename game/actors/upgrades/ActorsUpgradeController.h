#pragma once

#include "game/actors/upgrades/UpgradeController.h"

/// For units that take nothing but research.
class ActorsUpgradeController : public UpgradeController {
public:
    static void Describe(ClassOf<ActorsUpgradeController>& it) { it.Inherits<UpgradeController>(); }

private:
    void ApplyDamageResearch(float share) override;
};
