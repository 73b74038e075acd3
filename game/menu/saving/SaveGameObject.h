#pragma once

#include <string>
#include <vector>

#include "engine/classes/ClassOf.h"

/// A weapon in its place on the body.
struct SavedLoadout {
    /// The name of one of the `SlotPositions`.
    std::string position;
    std::string itemId;

    static void Describe(ClassOf<SavedLoadout>& it);
};

/// All of a player's progress in one record, as files and the web service keep it. No name may change.
struct SaveGameObject {
    int expPoints = 0;
    int totalMinerals = 0;
    int totalResearchPoints = 0;
    int totalInfluencePoints = 0;
    std::string avatarPrefabName;
    std::string avatarHeadSkinName;
    std::string avatarBodySkinName;
    std::vector<std::string> unlockedLevels;
    std::vector<std::string> unlockedWeapons;
    /// "Outpost_Hard"
    std::vector<std::string> completedLevels;
    std::vector<SavedLoadout> loadoutList;
    std::vector<std::string> favouriteMaps;
    std::vector<std::string> shownNotifications;
    std::vector<int> unlockedTech;
    // Of the research that is running.
    std::string researchStartDay;
    int lastResearchId = 0;
    std::vector<int> availableThemes;
    bool introCompleted = false;
    std::vector<int> acquiredAchievements;
    std::vector<int> paidPlanets, planetsPaidInFull;
    // The campaign for the galaxy that `totalInfluencePoints` belong to; 0 and empty for any.
    int influenceCampaign = 0;
    std::string influenceService;

    static void Describe(ClassOf<SaveGameObject>& it);
};
