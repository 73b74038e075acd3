#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/objects/Event.h"
#include "engine/panels/IconAsset.h"

/// What the player has earned. Every change is saved with it. A part of `AppSettings`.
class PlayerProgress {
public:
    static void Describe(ClassOf<PlayerProgress>& it);

    struct Rank {
        int id = 0;
        IconAsset icon;
        /// The key of a text.
        std::string name;
        /// The experience from which on a player has it.
        int minExp = 0;

        static void Describe(ClassOf<Rank>& it);
    };
    /// From the lowest up.
    std::vector<Rank> ranks;

    int totalMinerals = 0;
    int totalExpPoints = 0;
    int totalResearchPoints = 0;
    int totalInfluencePoints = 0;
    /// Shown on top of what a match brings.
    int extraExp = 0;

    Event<> OnMineralsUpdate;
    Event<> OnExpUpdate;
    /// With the experience before and after: what comes between the two is unlocked.
    Event<int, int> ExperienceEarned;

    void AddMinerals(int newMinerals);
    /// The same, and those who show them hear of it.
    void SetMinerals(int mineralsIncrease);
    void AddResearchPoints(int points);
    void AddInfluencePoints(int points);
    /// Adds experience, and those who show it hear of it.
    void SetExperience(int experienceIncrease);

    /// Adds what a match with so many points is worth; true when this brings a new rank.
    bool AddExperiencePoints(int points, bool hasWon);
    /// What to show for such a match.
    float GetAddedExpPoints(int points, bool hasWon) const;
    /// The highest that is reached with so much; the lowest for those below all.
    const Rank& GetRank(int expPoints) const;

    // What the player has collected.

    /// Research that was completed, by id.
    std::vector<int> unlockedTech;
    std::vector<int> acquiredAchievements;
    std::vector<std::string> shownNotifications;
    /// Players' maps, by id.
    std::vector<std::string> favouriteMaps;
    std::vector<std::string> recoveredArtifacts;
    /// Where they were found.
    std::vector<std::string> recoveredArtifactsMaps;

    /// Makes a map a favourite, or no longer one.
    void SetFavourite(const std::string& currentUid);
    /// Each map has one artefact; more from there don't count.
    void AddArtifact(int artifactType, const std::string& mapId);

    // The player's looks.
    std::string AvatarPrefabName;
    std::string AvatarHeadSkinName;
    std::string AvatarBodySkinName;

protected:
    void LoadProgress();
};
