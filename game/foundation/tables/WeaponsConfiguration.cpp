/*
 * Reads the table of weapons from JSON, fills in the text keys that rows leave out, and finds
 * weapons by id. The defaults are set once at loading, so that readers of a loaded table needn't
 * build the keys themselves.
 */
#include "game/foundation/tables/WeaponsConfiguration.h"

#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/ReadTable.h"

void WeaponsConfiguration::WeaponData::Describe(ClassOf<WeaponData>& it) {
    it.Field("id", &WeaponData::id);
    it.Field("longName", &WeaponData::longName);
    it.Field("description", &WeaponData::description);
    it.Field("type", &WeaponData::type);
    it.Field("icon", &WeaponData::icon);
    it.Field("cost", &WeaponData::cost);
    it.Field("prefab", &WeaponData::prefab);
    it.Field("previsPrefab", &WeaponData::previsPrefab);
    it.Field("size", &WeaponData::size);
    it.Field("reward", &WeaponData::reward);
    it.Field("damage", &WeaponData::damage);
    it.Field("damageASecond", &WeaponData::damageASecond);
    it.Field("damageDesc", &WeaponData::damageDesc);
    it.Field("locked", &WeaponData::locked);
    it.Field("unlockWithDesc", &WeaponData::unlockWithDesc);
    it.Field("available", &WeaponData::available);
    it.Field("availableEditor", &WeaponData::availableEditor);
}

void WeaponsConfiguration::Describe(ClassOf<WeaponsConfiguration>& it) {
    it.Field("weapons", &WeaponsConfiguration::weapons);
}

const WeaponsConfiguration::WeaponData* WeaponsConfiguration::FindById(const std::string& id) const {
    return FindIn(weapons, &WeaponData::id, id);
}

// The keys are derived after reading, because they need the id of the row: a row "Laser" without
// texts gets "LaserLongName" and "LaserDescription". Each key is tested separately, so a row may
// set one and leave the other to the rule. A table filled by other means than this method doesn't
// get these defaults.
WeaponsConfiguration WeaponsConfiguration::LoadFromJSON(const std::string& json) {
    WeaponsConfiguration table = ReadTable<WeaponsConfiguration>(json, "table of weapons");
    for (WeaponData& weapon : table.weapons) {
        if (weapon.longName.empty())
            weapon.longName = weapon.id + "LongName";
        if (weapon.description.empty())
            weapon.description = weapon.id + "Description";
    }
    return table;
}
