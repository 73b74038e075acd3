#pragma once

#include <string>
#include <vector>

#include "game/foundation/tables/Upgrade.h"

/// A row of the table below.
struct ArmoryUpgradeData : Upgrade {
    static void Describe(ClassOf<ArmoryUpgradeData>& it) { it.Inherits<Upgrade>(); }
};

/// What an armory can research during a match.
struct ArmoryUpgradesConfiguration {
    using UpgradesData = ::ArmoryUpgradeData;
    std::vector<UpgradesData> armoryUpgrades;

    /// Throws when the text is malformed.
    static ArmoryUpgradesConfiguration LoadFromJSON(const std::string& json);
    static void Describe(ClassOf<ArmoryUpgradesConfiguration>& it);
};
