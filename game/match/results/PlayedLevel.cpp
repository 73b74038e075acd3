#include "game/match/results/PlayedLevel.h"

#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/world/WorldBuilder.h"

std::string PlayedLevelTitle() {
    constexpr std::size_t LongestTitle = 28;
    if (IsPlayersMap())
        return FirstCharacters(WorldBuilder::instance->currentWorld.title, LongestTitle);
    const auto& level = AppSettings::instance->currentLevel;
    return LocalizationManager::GetText(level ? level->mapName : "Unknown");
}

bool IsPlayersMap() {
    return WorldBuilder::instance && !AppSettings::instance->IsOfficialMap();
}

bool IsSinglePlayerMode() {
    const AppSettings& settings = *AppSettings::instance;
    return settings.GameMode == AppSettings::GameNetWorkModeTypes::SinglePlayer || settings.isSinglePlayer;
}

bool IsSoloMatch() {
    return IsSinglePlayerMode() || GameControllerBase::instance->soloPlay;
}
