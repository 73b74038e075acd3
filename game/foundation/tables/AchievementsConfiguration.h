#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"

/// What players can accomplish once, and what it brings them.
struct AchievementsConfiguration {
    struct AchievementData {
        int id = 0;
        /// Those of a won galaxy have "Galaxy" in it.
        std::string name;
        /// The key of a text.
        std::string description;
        /// What it brings: "Minerals", "Exp", "Avatar" or "Tech".
        std::string type;
        int planetId = 0;
        /// How its planet has to be won: "Normal" or "Hard".
        std::string reqDif;

        static void Describe(ClassOf<AchievementData>& it);
    };
    std::vector<AchievementData> achievements;

    /// The first with this id, or a null pointer.
    const AchievementData* FindById(int id) const;
    /// The player has won all missions of its planet, and at the difficulty that it asks for; in
    /// galaxy/SettingsOfGalaxy.cpp.
    bool HasAchievement(int achievementId) const;

    /// Throws when the text is malformed.
    static AchievementsConfiguration LoadFromJSON(const std::string& json);
    static void Describe(ClassOf<AchievementsConfiguration>& it);
};
