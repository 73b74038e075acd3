#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"

/// The research tree: what the player can have for good, in every match.
struct TechUpgradesConfiguration {
    struct UpgradesData {
        int id = 0;
        // Keys of texts.
        std::string name, shortName;
        /// In research points.
        int cost = 0;
        std::string description;
        /// In seconds, which also pass while nobody plays; up to 30 it is done at once.
        int time = 0;
        int groupIndex = 0;
        std::string iconText;
        float multiplier = 0;
        /// Never empty; -1 stands for none.
        std::vector<int> prevUpgradesRequired;
        std::vector<int> greaterLevels;
        /// An achievement that it takes; 0 is none.
        int reqAchievement = 0;
        /// It replaces the first one that it required.
        bool supersedesPrevUpgrade = false;
        /// The id of the one that it improves; empty when it is of use to everybody.
        std::string weapon;

        static void Describe(ClassOf<UpgradesData>& it);
    };
    std::vector<UpgradesData> techUpgrades;

    /// The first with this id, or a null pointer.
    const UpgradesData* FindById(int id) const;

    /// Throws when the text is malformed.
    static TechUpgradesConfiguration LoadFromJSON(const std::string& json);
    static void Describe(ClassOf<TechUpgradesConfiguration>& it);
};
