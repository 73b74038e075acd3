/*
 * Names the fields of the armory's research table and reads such a table from JSON.
 */
#include "game/actors/ArmoryUpgradesConfiguration.h"

#include "game/foundation/utilities/ReadTable.h"

// The strings are the names used in the data, so they must stay as they are there even if a member
// is renamed.
void ArmoryUpgradeData::Describe(ClassOf<ArmoryUpgradeData>& it) {
    it.Field("id", &ArmoryUpgradeData::id);
    it.Field("name", &ArmoryUpgradeData::name);
    it.Field("cost", &ArmoryUpgradeData::cost);
    it.Field("description", &ArmoryUpgradeData::description);
    it.Field("time", &ArmoryUpgradeData::time);
    it.Field("groupIndex", &ArmoryUpgradeData::groupIndex);
    it.Field("iconText", &ArmoryUpgradeData::iconText);
    it.Field("multiplier", &ArmoryUpgradeData::multiplier);
    it.Field("prevUpgradesRequired", &ArmoryUpgradeData::prevUpgradesRequired);
    it.Field("greaterLevels", &ArmoryUpgradeData::greaterLevels);
}

void ArmoryUpgradesConfiguration::Describe(ClassOf<ArmoryUpgradesConfiguration>& it) {
    it.Field("armoryUpgrades", &ArmoryUpgradesConfiguration::armoryUpgrades);
}

// Relies on both descriptions above: a member missing from them would not be filled from the
// table.
ArmoryUpgradesConfiguration ArmoryUpgradesConfiguration::LoadFromJSON(const std::string& json) {
    return ReadTable<ArmoryUpgradesConfiguration>(json, "table of armory research");
}
