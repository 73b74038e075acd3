#pragma once

#include "game/actors/upgrades/UpgradeController.h"

/// Shows the upgrades of the thing on its object: parts come, and armour makes it larger.
class VisualUpgradeController : public Component {
public:
    static void Describe(ClassOf<VisualUpgradeController>& it);

    struct Part {
        UpgradeController::UpgradeList upgradeType{};
        /// One for each level, from the first; they add up.
        std::vector<Ref<SceneObject>> levels;

        static void Describe(ClassOf<Part>& it);
    };
    std::vector<Part> upgradeableParts;
    /// A factor, for each level of armour.
    float armourGrowth = 1;

    /// `level` is the one before the upgrade.
    void ApplyUpgrade(UpgradeController::UpgradeList upgrade, int level) const;
};
