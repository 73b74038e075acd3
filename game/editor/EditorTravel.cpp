/*
 * Moves the players between the menu, the editor and a match on a map of their own. TakeMapTo does
 * this from inside a session: it fills AppSettings and the room's properties from the map's
 * record, then loads the scene. EditNewMapTogether goes through MultiplayerMenu instead.
 * PlayOwnMap notes the map's id in triedMap, and as long as the room still names that map,
 * ReturnToEditor can lead back and leave a reason that is handed out once.
 */
#include "game/editor/EditorTravel.h"

#include <algorithm>
#include <utility>

#include "engine/PerGame.h"
#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/TextField.h"
#include "game/editor/beginning/EditorPage.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/script/WaveDifficulties.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/WaveManager.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapWords.h"
#include "game/world/map/VersionToPlay.h"

namespace {

/// The map on which a match was begun in the editor.
PerGame<std::string> triedMap;
// Kept here while the scene changes, from ReturnToEditor until TakeRefusalOfMatch empties it.
PerGame<std::string> refusalOfMatch;

/// What it is made for.
void ChooseBattleOf(const MapRecords::World& map) {
    // Where players fight each other, aliens come only if somebody wants them, as who has written waves or
    // added places for them does.
    AppSettings::instance->allowPvPAliens =
        (!HasFirstWaves(map) || HasMoreAlienStarts(map)) &&
        std::ranges::any_of(map.stages, &MapRecords::WorldStage::HasWaves);
    // A difficulty of the map's own counts as it is; otherwise DifficultyToTry gives the player's
    // default.
    ChooseMode(map.mainGameMode);
    AppSettings::instance->difficulty = DifficultyToTry(map);
}

// Who is online and in a room stays there with the others. Else the settings turn to single
// player, and an offline room is opened if there is none, because the properties set further down
// need a room.
void TakeMapTo(const std::string& level, const MapRecords::World& map) {
    AppSettings& settings = *AppSettings::instance;
    const bool isTogether = network->Client().IsOnline() && network->Client().IsInRoom();
    if (!isTogether) {
        settings.GameMode = AppSettings::GameNetWorkModeTypes::SinglePlayer;
        settings.isSinglePlayer = true;
        if (!network->Client().IsInRoom())
            network->PlayOffline();
    }
    settings.currentPlanetID = -1;
    settings.gameState = GameState::WaitingToStart;
    ChooseBattleOf(map);
    const AppSettings::LevelsData* known = settings.GetLevel(level);
    settings.currentLevel = known ? *known : AppSettings::LevelsData{.sceneName = level};
    // Read before SetRoomProperties below replaces the properties, so that a room with a password
    // goes on being marked as one.
    const bool hasPassword = isTogether && HasPassword(NetUtils::RoomProperties());
    ChooseVersionToPlay(map.UID, {});
    network->Client().SetRoomProperties(SessionProperties({level, map.UID, map.title}, hasPassword));
    CoreSceneLoader::instance->LoadSceneLoader(level);
}

}  // namespace

void EditOwnMap(const std::string& uid) {
    // Forgotten first, so that a later match on the same map isn't taken for one begun in the
    // editor.
    triedMap->clear();
    if (const Ref<EditorPage> page = FindFirst<EditorPage>(); page && page->MayOthersEdit())
        return EditOwnMapTogether(uid, page->passwordToEdit->Get());
    if (const std::optional<MapRecords::World> map = FindMap(uid))
        TakeMapTo(EditorLevel, *map);
}

void EditOwnMapTogether(const std::string& uid, const std::string& password) {
    if (const std::optional<MapRecords::World> map = FindMap(uid))
        EditNewMapTogether(*map, password, {});
}

void EditNewMapTogether(const MapRecords::World& map, const std::string& password,
                        std::function<bool()> write) {
    // Holds copies of the map and of the writer, so it doesn't depend on how long the caller's own
    // live. If writing fails it returns false before the battle settings are touched.
    const auto prepare = [map, write = std::move(write)] {
        if (write && !write())
            return false;
        ChooseBattleOf(map);
        return true;
    };
    MultiplayerMenu::instance->SelectMap({.level = EditorLevel, .uid = map.UID, .title = map.title});
    MultiplayerMenu::instance->CreateGame({.roomPswd = password, .prepare = prepare});
}

std::string TriedMap() {
    // A note left from an earlier session doesn't match the id in the room's properties, and so
    // counts as none.
    return *triedMap == RoomKeys::MapUID.Read().value_or("") ? *triedMap : "";
}

void NoteTriedMap(const std::string& uid) {
    *triedMap = uid;
}

MatchSettings::Difficulty DifficultyToTry(const MapRecords::World& map) {
    const MatchSettings::Difficulty ofMap = DifficultyOfMap(map.mainDifficulty);
    // Every new map begins as one for Normal. Until its maker writes waves for that, or chooses another, it
    // is the player's choice.
    const bool isFree =
        ofMap == MatchSettings::Difficulty::Normal && map.supportsMultipleDifficulties && HasFirstWaves(map);
    // A map for Normal that allows several difficulties and still has its first waves is played at
    // the player's default. One set to Hard stays Hard.
    return isFree ? AppSettings::instance->defaultDifficulty : ofMap;
}

std::string WhyUnplayable(const MapRecords::World& map) {
    try {
        // The kinds of aliens come from the template of the match, so the check works while no
        // match is running.
        const auto& kinds = Template("Match")->FindChild("Hub")->Get<WaveManager>()->enemyKinds;
        RequirePlayable(map, TraitsOf(ValueOf<GameType>(map.mainGameMode)), kinds);
        return "";
    } catch (const MapRefused& refusal) {
        // NoAliens has a text of its own when the first stage has no waves at all. The std::string
        // makes this a comparison of texts and not of pointers.
        const bool hasNoWaves =
            refusal.what() == std::string(MapRefused::NoAliens) && !map.stages.front().HasWaves();
        return hasNoWaves ? "CheckNoWaves" : refusal.what();
    }
}

void PlayOwnMap(const MapRecords::World& map) {
    *triedMap = map.UID;
    TakeMapTo(BuiltLevel, map);
}

std::string PlayedOwnMap() {
    const std::string uid = RoomKeys::MapUID.Read().value_or("");
    // A guest gets an empty id even when the map is also among its own, since the master alone
    // leads the room.
    return network->Room().IsMaster() && Contains(OwnMaps(), uid) ? uid : "";
}

bool ReturnToEditor(const std::string& reason) {
    // A copy, because EditOwnMap clears triedMap. The reason is also stored before that call, as
    // the scene changes with it. A guest who is online gets true without doing anything, and waits
    // for the master.
    const std::string uid = TriedMap();
    if (uid.empty())
        return false;
    // The master leads all back.
    if (!network->Room().IsMaster())
        return network->Client().IsOnline();
    *refusalOfMatch = reason;
    EditOwnMap(uid);
    return true;
}

std::string TakeRefusalOfMatch() {
    return std::exchange(*refusalOfMatch, "");
}
