/*
 * Ties the table of armory research to its JSON field; the fields of a row come from `Upgrade`,
 * which `ArmoryUpgradeData` inherits.
 */
#include "game/foundation/tables/ArmoryUpgradesConfiguration.h"

#include "game/foundation/utilities/ReadTable.h"

void ArmoryUpgradesConfiguration::Describe(ClassOf<ArmoryUpgradesConfiguration>& it) {
    it.Field("armoryUpgrades", &ArmoryUpgradesConfiguration::armoryUpgrades);
}

ArmoryUpgradesConfiguration ArmoryUpgradesConfiguration::LoadFromJSON(const std::string& json) {
    return ReadTable<ArmoryUpgradesConfiguration>(json, "table of armory research");
}
