/*
 * Reads and writes what the settings remember of the hall, each time both in the lists in memory
 * and in what is saved. Both functions need the instance of AppSettings.
 */
#include "game/tutorials/hall/HallRecords.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

constexpr const char* Hall = "Holodeck";

}  // namespace

// One completed level is enough, and that may be the hall itself once Finish has listed it.
bool HallRecords::IsExperienced() {
    return Saved::Has(AppSettings::hasCompledIntroPrefKey) || !AppSettings::instance->completedLevels.empty();
}

void HallRecords::Finish() {
    AppSettings& settings = *AppSettings::instance;
    for (AppSettings::LevelsData& level : settings.levels)
        if (level.mapName == Hall && !Contains(settings.completedLevels, level.mapName)) {
            settings.completedLevels.push_back(level.mapName);
            Saved::Write(AppSettings::CompletedKey(level.mapName), level.mapName);
            level.completed = true;
        }
    // Null when the settings list no hall; then nothing is unlocked below, but the range still
    // opens.
    const AppSettings::LevelsData* const hall = settings.GetLevelByMapName(Hall);
    for (AppSettings::LevelsData& level : settings.levels)
        if (hall && level.mapName == hall->nextLevel && !Contains(settings.unlockedLevels, level.mapName)) {
            settings.unlockedLevels.push_back(level.mapName);
            Saved::Write(AppSettings::UnlockedKey(level.mapName), level.mapName);
            level.unlocked = true;
        }
    if (!Saved::Has(AppSettings::practiceRangePrefKey))
        Saved::Write(AppSettings::practiceRangePrefKey, "enabled");
}
