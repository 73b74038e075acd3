/*
 * Answers whether a level and mode admit the player's own waves at all, and whether the player's
 * record has opened them.
 */
#include "game/menu/CustomMode.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/multiplayer/sessions/SessionProperties.h"

bool IsCustomModeAllowed(const std::string& sceneName, const std::string& mode) {
    const AppSettings::LevelsData* level = AppSettings::instance->GetLevel(sceneName);
    const ModeTraits* traits = ModeCalled(mode);
    // The mode must also be the level's default: another one is refused even if it defends a base.
    return level && sceneName != BuiltLevel && sceneName != EditorLevel && !IsNamedByMapId(sceneName) &&
           traits && traits->isBaseDefended && level->defaultGameMode == mode;
}

bool IsCustomModeUnlocked(const std::string& sceneName) {
    const AppSettings& settings = *AppSettings::instance;
    // Completed levels and their difficulties are recorded by map name, not by scene name.
    const std::string mapName = AppSettings::instance->GetMapName(sceneName);
    const std::string difficulty = GetCompletedDifficulty(mapName);
    return settings.UnlockAllLevels ||
           (Contains(settings.completedLevels, mapName) && (difficulty == "Hard" || difficulty == "Insane"));
}
