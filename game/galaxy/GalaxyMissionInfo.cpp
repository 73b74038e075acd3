/*
 * Gathers what pages tell of a mission from three sources: the game's own levels, players' maps
 * found through FindMap, and maps as the service describes them. A battle takes the way of its
 * mission first and then puts its own mode over it. Players' titles and descriptions go through
 * WordsOfMap and WithoutTags, those of the game's levels through LocalizationManager.
 */
#include "game/galaxy/GalaxyMissionInfo.h"

#include "engine/panels/Paragraph.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapWords.h"

// Compares the whole name, case included. A mode without a pair here, such as an empty one, gets
// the general icon.
std::string GalaxyMissionInfo::SignOfMode() const {
    for (const auto& [name, icon] : {std::pair{"Defense", "defend"},
                                     {"Protect", "follow"},
                                     {"Domination", "beacon"},
                                     {"Conquer", "planet"},
                                     {"Roguelite", "experience"},
                                     {"Survival", "wave"}})
        if (mode == name)
            return icon;
    return "game";
}

SessionMap GalaxyMissionInfo::SessionFor(int planetId) const {
    if (mission.official)
        return {.level = mission.sceneName,
                .title = AppSettings::instance->GetMapName(mission.sceneName),
                .planetId = planetId};
    // A map that isn't found leaves a default title and player limit, though its id still goes
    // into the session.
    const MapRecords::World map = FindMap(mission.mapId).value_or(MapRecords::World());
    return {BuiltLevel, mission.mapId, map.title, map.gameplayParameters.maxPlayers, planetId};
}

GalaxyMissionInfo GalaxyMissionInfo::Of(const GalaxyBattle& battle) {
    GalaxyMissionInfo info = Of(battle.Mission());
    // An empty mode keeps the one that the mission brought.
    if (!battle.gameMode.empty())
        info.mode = battle.gameMode;
    return info;
}

GalaxyMissionInfo GalaxyMissionInfo::Of(const wsMapInfo& map) {
    GalaxyMissionInfo info{.mission = {.mapId = map.MapId},
                           .title = WithoutTags(WordsOfMap(map.MapId, map.MapName)),
                           .about = WithoutTags(WordsOfMap(map.MapId, map.Description)),
                           .mode = map.MapType};
    // Any number but 1 ties the map to its one difficulty.
    if (map.SupportsMultipleDifficulties != 1)
        info.only = DifficultyOfMap(map.Difficulty);
    return info;
}

GalaxyMissionInfo GalaxyMissionInfo::Of(const GalaxyMission& mission) {
    GalaxyMissionInfo info{.mission = mission};
    if (mission.official) {
        // The level is used without a check, so an official mission must name one that AppSettings
        // knows.
        const AppSettings::LevelsData& level = *AppSettings::instance->GetLevel(mission.sceneName);
        info.title = LocalizationManager::GetText(level.Title());
        info.about = LocalizationManager::GetText(level.missionLong);
        info.mode = level.defaultGameMode;
    } else if (const std::optional<MapRecords::World> map = FindMap(mission.mapId)) {
        info.title = WithoutTags(WordsOfMap(map->UID, map->title));
        info.about = WithoutTags(WordsOfMap(map->UID, map->description));
        info.mode = map->mainGameMode;
        if (!map->supportsMultipleDifficulties)
            info.only = DifficultyOfMap(map->mainDifficulty);
    } else {
        // The mode stays empty here, so SignOfMode() falls back to its general icon.
        info.title = LocalizationManager::GetText("CUSTOM MAP");
    }
    return info;
}
