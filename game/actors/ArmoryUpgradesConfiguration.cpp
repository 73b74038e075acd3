#include "game/actors/ArmoryUpgradesConfiguration.h"

#include "game/foundation/utilities/ReadTable.h"

void ArmoryUpgradesConfiguration::UpgradesData::Describe(ClassOf<UpgradesData>& it) {
    it.Field("id", &UpgradesData::id);
    it.Field("name", &UpgradesData::name);
    it.Field("cost", &UpgradesData::cost);
    it.Field("description", &UpgradesData::description);
    it.Field("time", &UpgradesData::time);
    it.Field("groupIndex", &UpgradesData::groupIndex);
    it.Field("iconText", &UpgradesData::iconText);
    it.Field("multiplier", &UpgradesData::multiplier);
    it.Field("prevUpgradesRequired", &UpgradesData::prevUpgradesRequired);
    it.Field("greaterLevels", &UpgradesData::greaterLevels);
}

void ArmoryUpgradesConfiguration::Describe(ClassOf<ArmoryUpgradesConfiguration>& it) {
    it.Field("armoryUpgrades", &ArmoryUpgradesConfiguration::armoryUpgrades);
}

ArmoryUpgradesConfiguration ArmoryUpgradesConfiguration::LoadFromJSON(const std::string& json) {
    return ReadTable<ArmoryUpgradesConfiguration>(json, "table of armory research");
}
