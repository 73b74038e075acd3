/*
 * Holds the table of achievements and works out from planet progress whether the player has earned
 * one. LoadFromJSON builds the table from text, FindById looks up a row, and HasAchievement joins
 * that row to the planet with the same achievement id. No earned flag is kept here; the answer is
 * computed on every call.
 */
#include "game/menu/AchievementsConfiguration.h"

#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/ReadTable.h"
#include "game/galaxy/GalaxyGameController.h"

void AchievementsConfiguration::AchievementData::Describe(ClassOf<AchievementData>& it) {
    it.Field("id", &AchievementData::id);
    it.Field("name", &AchievementData::name);
    it.Field("description", &AchievementData::description);
    it.Field("type", &AchievementData::type);
    it.Field("planetId", &AchievementData::planetId);
    it.Field("reqDif", &AchievementData::reqDif);
}

void AchievementsConfiguration::Describe(ClassOf<AchievementsConfiguration>& it) {
    it.Field("achievements", &AchievementsConfiguration::achievements);
}

const AchievementsConfiguration::AchievementData* AchievementsConfiguration::FindById(int id) const {
    return FindIn(achievements, &AchievementData::id, id);
}

// Without a row, a galaxy controller or a planet that names the id, the answer is false, so an
// achievement tied to no planet doesn't count as earned here.
bool AchievementsConfiguration::HasAchievement(int achievementId) const {
    const AchievementData* achievement = FindById(achievementId);
    if (!achievement || !GalaxyGameController::instance)
        return false;
    const GalaxyPlanet* planet =
        FindIn(GalaxyGameController::instance->config.planets, &GalaxyPlanet::achievementId, achievementId);
    return planet && planet->CheckAllMissionsCompletedInDifficulty(achievement->reqDif);
}

AchievementsConfiguration AchievementsConfiguration::LoadFromJSON(const std::string& json) {
    return ReadTable<AchievementsConfiguration>(json, "table of achievements");
}
