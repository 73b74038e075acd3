/*
 * Reads the research tree from JSON and finds its entries by id. One Describe names the keys of an
 * entry, the other that of the list around them, and ReadTable fills the objects accordingly.
 */
#include "game/foundation/tables/TechUpgradesConfiguration.h"

#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/ReadTable.h"

void TechUpgradesConfiguration::UpgradesData::Describe(ClassOf<UpgradesData>& it) {
    // Adds the members of Upgrade, among them the id that FindById compares; the fields below are
    // only those that research has in addition.
    it.Inherits<Upgrade>();
    it.Field("shortName", &UpgradesData::shortName);
    it.Field("reqAchievement", &UpgradesData::reqAchievement);
    it.Field("supersedesPrevUpgrade", &UpgradesData::supersedesPrevUpgrade);
    it.Field("weapon", &UpgradesData::weapon);
    it.Field("structure", &UpgradesData::structure);
}

void TechUpgradesConfiguration::Describe(ClassOf<TechUpgradesConfiguration>& it) {
    it.Field("techUpgrades", &TechUpgradesConfiguration::techUpgrades);
}

const TechUpgradesConfiguration::UpgradesData* TechUpgradesConfiguration::FindById(int id) const {
    return FindIn(techUpgrades, &UpgradesData::id, id);
}

TechUpgradesConfiguration TechUpgradesConfiguration::LoadFromJSON(const std::string& json) {
    return ReadTable<TechUpgradesConfiguration>(json, "table of research tree");
}
