#pragma once

#include <string>
#include <vector>

#include "game/foundation/tables/Upgrade.h"

/// The research tree: what the player can have for good, in every match.
struct TechUpgradesConfiguration {
    /// Its time also passes while nobody plays; up to 30 s it is done at once. What it requires is never
    /// empty.
    struct UpgradesData : Upgrade {
        /// The key of a text.
        std::string shortName;
        /// An achievement that it takes; 0 is none.
        int reqAchievement = 0;
        /// It replaces the first one that it required.
        bool supersedesPrevUpgrade = false;
        /// The id of the one that it improves; empty when it is of use to everybody.
        std::string weapon;
        /// The same for what is built.
        std::string structure;

        static void Describe(ClassOf<UpgradesData>& it);
    };
    std::vector<UpgradesData> techUpgrades;

    /// The first with this id, or a null pointer.
    const UpgradesData* FindById(int id) const;

    /// Throws when the text is malformed.
    static TechUpgradesConfiguration LoadFromJSON(const std::string& json);
    static void Describe(ClassOf<TechUpgradesConfiguration>& it);
};
