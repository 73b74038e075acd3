/*
 * Leads from a click on a row to a room. A row stands for a listed room, a galaxy battle or
 * another player's request, and each step asks which of them it is. Choose fetches a players' map
 * first where one is needed, CheckLoadoutBeforeEnter follows the download, and RowClicked then
 * enters, asks for a password, opens the battle or answers the request. Downloads and web requests
 * run as routines held in errand, and CorePhotonLauncher does the entering and creating.
 */
#include "game/multiplayer/sessions/CoreCustomServerButtonController.h"

#include "engine/network/Network.h"
#include "engine/panels/TextField.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/galaxy/GalaxyMissionInfo.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/ListedSession.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/MapDialogs.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/service/Fetched.h"
#include "game/online/service/ServicePaths.h"
#include "game/online/service/WebApi.h"
#include "game/world/map/VersionToPlay.h"

void CoreCustomServerButtonController::Describe(ClassOf<CoreCustomServerButtonController>& it) {
    it.Inherits<SessionRow>();
    it.Method("Choose", &CoreCustomServerButtonController::Choose);
}

void CoreCustomServerButtonController::Choose() {
    if (thisRoom) {
        const ListedSession session(*thisRoom);
        ChooseMap(session.level, session.mapUID);
    } else if (galaxyBattle) {
        ChooseMap(galaxyBattle->sceneName, galaxyBattle->mapId);
    } else {
        RowClicked();
    }
}

// The level may be the map's id itself, and then it is downloaded by that name and uid is not
// used.
void CoreCustomServerButtonController::ChooseMap(const std::string& level, const std::string& uid) {
    // What is being edited moves on; its master hands it over.
    if (level == EditorLevel)
        RowClicked();
    else if (level == BuiltLevel)
        DownloadCommunityMapContent(uid);
    else if (IsNamedByMapId(level))
        DownloadCommunityMapContent(level);
    else
        RowClicked();
}

// The order counts: requests and battles have no need of a room, while everything after them reads
// thisRoom. A room that is both full and ended shows the panel for full ones. Somebody who returns
// skips these two panels, but is still asked for the password.
void CoreCustomServerButtonController::RowClicked() {
    if (isRequest)
        return AnswerToPlayerRequest(requestId);
    if (galaxyBattle)
        return OpenBattle();

    MultiplayerMenu& menu = *MultiplayerMenu::instance;
    const ListedSession session(thisRoom.value());
    // Who was cut off is still counted for some seconds, and has yet to get what an ended match has brought
    // them; the service knows them again.
    const bool isReturning = ServerChoice::WasLastIn(thisRoom->name);
    if (session.isFull && !isReturning)
        menu.roomFullAlertPanel->Open();
    else if (session.state == NameOf(::GameState::GameEnded) && !isReturning)
        menu.gameEndedPanel->Open();
    else if (session.hasPassword)
        menu.AskForPassword(*this);
    else
        EnterRoom();
}

void CoreCustomServerButtonController::EnterRoom() {
    CorePhotonLauncher::EnterRoom(thisRoom.value());
}

void CoreCustomServerButtonController::CheckRoomPassword(const Ref<TextField>& input) {
    CorePhotonLauncher::EnterRoom(thisRoom.value(), input->Get());
}

bool CoreCustomServerButtonController::IsWaiting() const {
    return !errand.IsDone() || MultiplayerMenu::instance->IsAskingFor(*this);
}

void CoreCustomServerButtonController::OpenBattle() {
    const GalaxyMissionInfo mission = GalaxyMissionInfo::Of(*galaxyBattle);
    const SessionMap map = mission.SessionFor(galaxyBattle->planetId);
    ChooseMode(mission.mode);
    AppSettings::instance->difficulty = ValueOf<AppSettings::Difficulty>(galaxyBattle->difficulty);
    AppSettings::instance->currentPlanetID = map.planetId;
    // CreatePublicSession leaves JoinRandom as it is, and EnterAsAsked looks at it before
    // CreatePublic.
    CorePhotonLauncher::instance->JoinRandom = false;
    CorePhotonLauncher::instance->CreatePublicSession(map.level, "", map.uid, map.title, map.maxPlayers);
}

void CoreCustomServerButtonController::DownloadCommunityMapContent(const std::string& uid) {
    // A second click replaces the download that is under way, so two of them never go on to enter.
    errand.Stop();
    errand = Start(Download(uid));
}

// The id is taken by value because the routine outlives the call: the session that Choose reads it
// from is gone by the first wait.
Routine CoreCustomServerButtonController::Download(std::string uid) {
    const std::optional<ListedSession> session =
        thisRoom ? std::optional<ListedSession>(*thisRoom) : std::nullopt;
    // What is being edited moves on; its master hands it over.
    const bool isPlayed = session && session->level != EditorLevel;
    CommunityMapsUIController& maps = *CommunityMapsUIController::instance;
    // A battle takes the map as it is for all, a room the version its session names. For a map
    // being edited no version is asked for.
    const MapDownload map = galaxyBattle
                                ? maps.LoadMapForAll(uid)
                                : maps.LoadMapData(uid, isPlayed ? session->mapVersion : std::nullopt);
    MapDialogs::instance->ShowDownload(map, session ? session->mapTitle : "", nullptr);
    co_await map;
    // The version has to be chosen before the next step, which may already open the battle.
    if (map.HasArrived() && galaxyBattle)
        ChooseVersionToPlay(uid, MapVersion(maps.thisWorld));
    // A map that has neither arrived nor failed leads nowhere, and the row stays as it was.
    if (map.HasArrived())
        CheckLoadoutBeforeEnter();
    else if (map.HasFailed() && isPlayed && map.IsUnknown())
        // Its maker may be trying it out with friends, and hands it over then.
        RowClicked();
    else if (map.HasFailed())
        MainMenuController::instance->ShowMessage(
            LocalizationManager::GetText("ERROR"),
            LocalizationManager::GetText("MapMissing") + "<br>" + WithoutTags(map.Problem()));
}

// Rows with a countdown go straight on. The others must have a room, as thisRoom.value() is read
// next. A room that names no map by uid or level gets the message to wait, and a built map that
// limits the weapons gets a warning first.
void CoreCustomServerButtonController::CheckLoadoutBeforeEnter() {
    if (hasCountDown)
        return RowClicked();
    const ListedSession session(thisRoom.value());
    if (session.level != BuiltLevel && session.mapUID.empty() && !IsNamedByMapId(session.level))
        MainMenuController::instance->ShowMessage(LocalizationManager::GetText("WAIT"),
                                                  LocalizationManager::GetText("Creating world..."));
    else if (session.level == BuiltLevel &&
             !CommunityMapsUIController::instance->thisWorld.allowedWeapons.empty())
        MultiplayerMenu::instance->OpenLoadoutWarningPanel(*this);
    else
        RowClicked();
}

Routine CoreCustomServerButtonController::AnswerToRequest(std::string id) {
    // Read before the wait, so that Player1 is the name the row showed when the player answered.
    const std::string requester = Title->Get();
    const WebCall call = WebApi::instance->Send(
        ServicePaths::Matchmaking, {{"a", "AcceptRequest"}, {"id", id}, {"u", network->Room().Me().nick}});
    co_await call;
    const auto answer = FetchedText(call.Reply());
    // Without an answer from the service its own problem is shown; if it did answer, the request
    // counts as expired. Either way TakeUp is not reached.
    if (!answer) {
        // Somebody else was quicker, or the player has gone.
        const std::string reason = answer.Problem().WasSilent()
                                       ? WithoutTags(answer.Problem().Text())
                                       : LocalizationManager::GetText("THE REQUEST HAS EXPIRED");
        MainMenuController::instance->ShowMessage(LocalizationManager::GetText("ERROR"), reason);
        co_return;
    }
    LogInfo("jsonResponse: " + *answer);
    MatchMakerController::instance->TakeUp({.MatchId = id, .Player1 = requester});
}
