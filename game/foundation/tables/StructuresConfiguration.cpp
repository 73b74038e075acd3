/*
 * Reads the table of what can be built from JSON, looks rows up in it and puts their figures into
 * short texts for players. Describe ties each member to the key under which it stands in the JSON,
 * and LoadFromJSON depends on these ties through ReadTable. The Find methods differ only in the
 * field that they compare. They hand out pointers to rows, so the table has to outlive whoever
 * keeps one.
 */
#include "game/foundation/tables/StructuresConfiguration.h"

#include <algorithm>

#include "game/foundation/language/Filled.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/ReadTable.h"

namespace {

std::string SignOfHealth(int health) {
    return "<icon=health>" + LocalizationManager::GetNumber(health);
}

}  // namespace

void StructureData::Describe(ClassOf<StructureData>& it) {
    it.Field("name", &StructureData::name);
    it.Field("id", &StructureData::id);
    it.Field("cost", &StructureData::cost);
    it.Field("prefab", &StructureData::prefab);
    it.Field("previsPrefab", &StructureData::previsPrefab);
    it.Field("actorType", &StructureData::actorType);
    it.Field("maxSpawnRange", &StructureData::maxSpawnRange);
    it.Field("minSpawnRange", &StructureData::minSpawnRange);
    it.Field("maxSpawnRangePVP", &StructureData::maxSpawnRangePVP);
    it.Field("minEdgeDistance", &StructureData::minEdgeDistance);
    it.Field("cooldown", &StructureData::cooldown);
    it.Field("supply", &StructureData::supply);
    it.Field("reqExperience", &StructureData::reqExperience);
    it.Field("description", &StructureData::description);
    it.Field("unlockWith", &StructureData::unlockWith);
    it.Field("damage", &StructureData::damage);
    it.Field("defends", &StructureData::defends);
    it.Field("blast", &StructureData::blast);
    it.Field("health", &StructureData::health);
    it.Field("picture", &StructureData::picture);
    it.Field("godOnly", &StructureData::godOnly);
}

// Damage goes before blast, so a row with both shows only its damage. The gap of two spaces parts
// strength from health and is left out when there is no strength: with damage 0, blast 0 and
// health 300, the sign of health follows the line break directly.
std::string StructureData::About() const {
    const std::string strength = damage > 0 ? Filled("DamageASecond", std::to_string(damage))
                                 : blast > 0
                                     ? LocalizationManager::GetText("Damage") + " " + std::to_string(blast)
                                     : "";
    const std::string gap = strength.empty() ? "" : "  ";
    return LocalizationManager::GetText(description) + "<br>" + strength +
           (health > 0 ? gap + SignOfHealth(health) : "");
}

// The greater of damage and blast becomes a single figure, and the casts cut off fractions: damage
// 15 times 1.5 is shown as 22. Strength is tested after multiplying, so anything below 1
// disappears, while health is tested before it.
std::string StructureData::Figures(float timesDamage, float timesHealth) const {
    const int strength = int(timesDamage * float(std::max(damage, blast)));
    return (strength > 0 ? " <icon=attack>" + std::to_string(strength) : "") +
           (health > 0 ? " " + SignOfHealth(int(timesHealth * float(health))) : "");
}

void StructuresConfiguration::Describe(ClassOf<StructuresConfiguration>& it) {
    it.Field("structures", &StructuresConfiguration::structures);
}

const StructuresConfiguration::StructureData* StructuresConfiguration::FindByName(
    const std::string& name) const {
    return FindIn(structures, &StructureData::name, name);
}

const StructuresConfiguration::StructureData* StructuresConfiguration::FindByPrefabName(
    const std::string& prefabName) const {
    return FindIn(structures, &StructureData::prefab, prefabName);
}

const StructuresConfiguration::StructureData* StructuresConfiguration::FindById(int id) const {
    return FindIn(structures, &StructureData::id, id);
}

StructuresConfiguration StructuresConfiguration::LoadFromJSON(const std::string& json) {
    return ReadTable<StructuresConfiguration>(json, "table of structures");
}
