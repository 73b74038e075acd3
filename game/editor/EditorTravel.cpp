#include "game/editor/EditorTravel.h"

#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/world/map/MapFolder.h"

namespace {

void TakeMapTo(const std::string& level, const MapRecords::World& map) {
    AppSettings& settings = *AppSettings::instance;
    settings.GameMode = AppSettings::GameNetWorkModeTypes::SinglePlayer;
    settings.isSinglePlayer = true;
    settings.currentPlanetID = -1;
    settings.gameState = GameState::WaitingToStart;
    ChooseMode(ValueOf<GameType>(map.mainGameMode));
    const AppSettings::LevelsData* known = settings.GetLevel(level);
    settings.currentLevel = known ? *known : AppSettings::LevelsData{.sceneName = level};
    if (network->Client().IsOnline() || !network->Client().IsInRoom())
        network->PlayOffline();
    network->Client().SetRoomProperties(SessionProperties({level, map.UID, map.title}, false));
    CoreSceneLoader::instance->LoadSceneLoader(level);
}

}  // namespace

void EditOwnMap(const std::string& uid) {
    if (const std::optional<MapRecords::World> map = FindMap(uid))
        TakeMapTo(EditorLevel, *map);
}

void PlayOwnMap(const MapRecords::World& map) {
    TakeMapTo(BuiltLevel, map);
}

std::string PlayedOwnMap() {
    const std::string uid = RoomKeys::MapUID.Read().value_or("");
    return !network->Client().IsOnline() && Contains(OwnMaps(), uid) ? uid : "";
}
