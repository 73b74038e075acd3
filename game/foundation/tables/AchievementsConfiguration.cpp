/*
 * Names the JSON fields of the achievements for `ReadTable`, and looks rows up by id. The names
 * are those of the data files, so renaming one here means changing the files too.
 */
#include "game/foundation/tables/AchievementsConfiguration.h"

#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/ReadTable.h"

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

// The result points into `achievements`: don't keep it when the table is loaded again.
const AchievementsConfiguration::AchievementData* AchievementsConfiguration::FindById(int id) const {
    return FindIn(achievements, &AchievementData::id, id);
}

AchievementsConfiguration AchievementsConfiguration::LoadFromJSON(const std::string& json) {
    return ReadTable<AchievementsConfiguration>(json, "table of achievements");
}
