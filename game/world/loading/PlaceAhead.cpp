/*
 * Works out where the loading screen leads and what to call that place. The scene's name comes
 * first, and for the two scenes that are filled from a map, the room's properties then tell which
 * map and version. The name to display comes from the map, from fixed words or from the table of
 * levels, in that order.
 */
#include "game/world/loading/PlaceAhead.h"

#include "engine/panels/Paragraph.h"
#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapWords.h"

std::string SceneAhead() {
    return CoreSceneLoader::IsFollower() ? RoomKeys::Level.Read().value_or("")
                                         : *CoreSceneLoader::LoadSceneName;
}

std::optional<MapRecords::World> MapAhead() {
    const std::string scene = SceneAhead();
    if (scene != BuiltLevel && scene != EditorLevel)
        return {};
    const ValueTable room = MapOfRoom();
    return FindMap(RoomKeys::MapUID.In(room).value_or(""), VersionOfMap(room));
}

std::string NameOfPlaceAhead() {
    constexpr std::size_t Longest = 28;
    const std::string scene = SceneAhead();
    if (const auto map = MapAhead()) {
        const std::string name = WithoutTags(WordsOfMap(map->UID, map->title));
        // A title of 30 characters becomes its first 27 and the ellipsis, which makes 28. Tags are
        // gone before the count, so none is cut in two.
        return CountCharacters(name) > Longest ? FirstCharacters(name, Longest - 1) + "…" : name;
    }
    if (scene == CoreSceneLoader::MenuScene || scene == LobbyLevel)
        return LocalizationManager::GetText(scene == LobbyLevel ? "Lobby" : "Hangar");
    const AppSettings::LevelsData* level =
        AppSettings::instance ? AppSettings::instance->GetLevel(scene) : nullptr;
    return level ? LocalizationManager::GetText(level->Title()) : "";
}
