#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"

/// A row of the table below.
struct StructureData {
    // The ids of those that have rules of their own.
    static constexpr int ExtractorId = 3, BeaconId = 13, ArmoryId = 14;

    /// Also the key of its title, and what maps and bots call it.
    std::string name;
    int id = 0;
    /// In minerals.
    int cost = 0;
    // Templates of the thing itself, and of what is shown while a place for it is sought.
    std::string prefab, previsPrefab;
    /// "Structure" or "Bot": the score that building it counts for.
    std::string actorType;
    // How far from the builder it may stand, in metres; 0 is any distance.
    float maxSpawnRange = 0, minSpawnRange = 0;
    /// In place of the greatest distance where players fight each other.
    float maxSpawnRangePVP = 0;
    /// The least distance from the edge of walkable ground; 0 means 0.8 m.
    float minEdgeDistance = 0;
    /// Seconds until the next one.
    float cooldown = 0;
    float supply = 0;
    /// What a player needs to build it.
    int reqExperience = 0;
    // Keys of texts.
    std::string description, unlockWith;
    /// A second, to one enemy in its reach; to be shown, and 0 for what has no gun.
    int damage = 0;
    /// Enemies have to get past it, by its guns or its cover. Who loses without any is told to build some.
    bool defends = false;
    /// To be shown instead, for what bursts: at its centre.
    int blast = 0;
    /// As its template has it; to be shown, and 0 for what bursts.
    int health = 0;
    /// On its card, among the pictures of panels; may be empty.
    std::string picture;
    /// Hidden from makers of maps.
    bool godOnly = false;

    /// What it is good for, in the player's language.
    std::string About() const;
    /// Damage and health by their signs, for where there is no room for words. Matches and
    /// research multiply them.
    std::string Figures(float timesDamage, float timesHealth) const;

    static void Describe(ClassOf<StructureData>& it);
};

/// Everything that can be built or recruited in a match.
struct StructuresConfiguration {
    using StructureData = ::StructureData;
    /// Rewards name them by their place here.
    std::vector<StructureData> structures;

    // The first that fits, or a null pointer.
    const StructureData* FindByName(const std::string& name) const;
    const StructureData* FindByPrefabName(const std::string& prefabName) const;
    const StructureData* FindById(int id) const;

    /// Throws when the text is malformed.
    static StructuresConfiguration LoadFromJSON(const std::string& json);
    static void Describe(ClassOf<StructuresConfiguration>& it);
};
