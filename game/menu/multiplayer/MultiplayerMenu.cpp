/*
 * Keeps the level or map that has been chosen and takes it into a match, online through the
 * launcher or offline. The pages fill the selection through SelectLevel or SelectMap; CreateGame,
 * StartOfflineGame and LoadLevelFromRoom read it afterwards, so choosing has to come first.
 * Creating runs as a routine that waits for the connection and offers to go on alone when there is
 * none. In the lobby the master's choice goes out as room properties, and the level loads when the
 * handshake reports all ready. Session failures wait in the launcher's static trouble until the
 * main menu shows them.
 */
#include "game/menu/multiplayer/MultiplayerMenu.h"

#include <algorithm>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/objects/Scene.h"
#include "engine/panels/Typing.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/MatchRoster.h"
#include "game/menu/MenuPage.h"
#include "game/menu/multiplayer/LastGame.h"
#include "game/menu/multiplayer/RulesPicker.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CoreCustomServerButtonController.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/MapHandShake.h"
#include "game/multiplayer/sessions/PasswordCheck.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/multiplayer/voice/RoomForVoices.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/tutorials/NewcomerQuestion.h"
#include "game/world/map/MapFolder.h"

namespace {

using Mode = AppSettings::GameNetWorkModeTypes;
using Section = MainMenuController::Section;

CorePhotonLauncher& Launcher() {
    return *CorePhotonLauncher::instance;
}

bool IsInMainMenu() {
    return Game::Current()->scenes.Active().Name() == CoreSceneLoader::MenuScene;
}

// A scene that the level table does not know clears the current level, so that none is left over
// from an earlier match.
void SetCurrentLevel(const std::string& sceneName) {
    const AppSettings::LevelsData* level = AppSettings::instance->GetLevel(sceneName);
    AppSettings::instance->currentLevel = level ? std::optional(*level) : std::nullopt;
}

bool OpenPageListsRooms() {
    const Ref<MenuPage> page = FindFirst<MenuPage>();
    return page && page->listsRooms;
}

// Puts the player's own rules back too, since RulesPicker takes over the master's while one is a
// guest.
void ForgetLastSession() {
    AppSettings::instance->isSinglePlayer = *MatchRoster::isOpenMission = false;
    LastGame::ChooseAgain();
    RulesPicker::RestoreWishes();
    ServerChoice::visited->reset();
}

/// Of a new game that anybody may join.
void TellOthers(const MultiplayerMenu::NewRoom& room, const std::string& level) {
    const ModeTraits& mode = ModeNow();
    MatchMakerController& matchMaker = *MatchMakerController::instance;
    // Set even for a closed room; only the notice below depends on who may come in.
    if (mode.isForRivalGate && AppSettings::instance->GetLevel(level))
        matchMaker.mapName = level;
    const bool isOpen = room.roomPswd.empty() && room.privateName.empty() && !room.isMission;
    if (isOpen && mode.hasGates)
        matchMaker.NotifyDiscordRequest(mode.isForRivalGate);
}

void ShowMessage(const std::string& titleKey, const std::string& textKey) {
    MainMenuController::instance->ShowMessage(LocalizationManager::GetText(titleKey),
                                              LocalizationManager::GetText(textKey));
}

}  // namespace

void MultiplayerMenu::LevelAssets::Describe(ClassOf<LevelAssets>& it) {
    it.Field("sceneName", &LevelAssets::sceneName);
    it.Field("image", &LevelAssets::image);
    it.Field("moreModes", &LevelAssets::moreModes);
}

void MultiplayerMenu::Describe(ClassOf<MultiplayerMenu>& it) {
    it.Field("levelAssets", &MultiplayerMenu::levelAssets);
    it.Field("defaultMapImage", &MultiplayerMenu::defaultMapImage);
    it.Field("roomFullAlertPanel", &MultiplayerMenu::roomFullAlertPanel);
    it.Field("gameEndedPanel", &MultiplayerMenu::gameEndedPanel);
    it.Field("enterPinPanel", &MultiplayerMenu::enterPinPanel);
    it.Field("wrongPasswordPanel", &MultiplayerMenu::wrongPasswordPanel);
    it.Field("loadoutWarningPanel", &MultiplayerMenu::loadoutWarningPanel);
    it.Field("noInternetConnectionPanelSp", &MultiplayerMenu::noInternetConnectionPanelSp);
    it.Field("allowedLoadoutWarningTxt", &MultiplayerMenu::allowedLoadoutWarningTxt);
    it.Method("PlayAlone", &MultiplayerMenu::PlayAlone);
    it.Method("ChooseServer", &MultiplayerMenu::ChooseServer);
    it.Method("LoadLevelFromRoom", &MultiplayerMenu::LoadLevelFromRoom);
    it.Method("SetRoomPassword", &MultiplayerMenu::SetRoomPassword);
    it.Method("AcceptLoadout", &MultiplayerMenu::AcceptLoadout);
}

// Resetting the next scene here is what makes HasSetOff false until a level is really on its way.
void MultiplayerMenu::OnCreated() {
    instance = *this;
    // However one has come here. Whatever it is from now on leads away.
    if (object.GetScene()->Name() == CoreSceneLoader::MenuScene &&
        *CoreSceneLoader::LoadSceneName != CoreSceneLoader::FirstStart)
        *CoreSceneLoader::LoadSceneName = CoreSceneLoader::MenuScene;
}

void MultiplayerMenu::OnFirstFrame() {
    // Needed in both scenes, so it comes before the early return: LoadLevelFromRoom only starts
    // the handshake, and this is what ends it.
    Launcher().object.Get<MapHandShake>()->AllReady.Add(*this, &MultiplayerMenu::LoadLevelWithClientsReady);
    if (!IsInMainMenu()) {
        // What the host has chosen on the way here.
        if (network->Room().IsMaster() && !RoomKeys::MapUID.Read().value_or("").empty())
            MainMenuController::instance->OpenTab(Section::Home, "Players' maps");
        // In the lobby the session is still going on. Nothing of it may be forgotten, and opening
        // a section there must not take the player offline, so OnSectionOpened is not subscribed.
        return;
    }
    ForgetLastSession();
    LeaveRoomForVoices(false);
    MainMenuController::instance->SectionOpened.Add(*this, &MultiplayerMenu::OnSectionOpened);
    // Who did not get in is likely to try again.
    if (*CorePhotonLauncher::trouble)
        MainMenuController::instance->OpenSection(Section::Join);
}

void MultiplayerMenu::OnFrame() {
    // Trouble that arises elsewhere stays put until the main menu is active. The exchange empties
    // it, so each is told once and not on every frame.
    if (*CorePhotonLauncher::trouble && IsInMainMenu())
        Tell(*std::exchange(*CorePhotonLauncher::trouble, std::nullopt));
}

void MultiplayerMenu::OnSectionOpened() {
    // Who presses on behind the loading screen must not leave the room in which the level will be played.
    if (HasSetOff())
        return;
    const Section section = MainMenuController::instance->currentSection;
    // A creation that still waits for its connection is given up, otherwise it would pull the
    // player out of the section just opened.
    creating.Stop();
    enterPinPanel->Close();
    loadoutWarningPanel->Close();
    noInternetConnectionPanelSp->Close();
    if (section == Section::Join) {
        SetMultiPlayerMode();
        LeaveRoomForVoices(true);
    } else if (OpenPageListsRooms()) {
        // CreateCustom is in neither branch: it keeps whichever mode was on before. Sections
        // without a list of rooms go offline.
        SetMultiPlayerMode();
    } else if (section != Section::CreateCustom) {
        SetSinglePlayerMode();
    }
}

void MultiplayerMenu::Tell(SessionTrouble trouble) {
    switch (trouble) {
        case SessionTrouble::WrongPassword:
            return wrongPasswordPanel->Open();
        case SessionTrouble::RoomFull:
            return roomFullAlertPanel->Open();
        case SessionTrouble::NoConnection:
            // The list of rooms opens first, so that the player has the choice of servers at hand
            // behind the message.
            ChooseServer();
            return *CorePhotonLauncher::isOtherVersion
                       ? ShowMessage("ServerIsOtherVersion", "OtherVersionAdvice")
                       : ShowMessage("NetworkError", "NoServerAdvice");
        case SessionTrouble::RoomGone:
            return ShowMessage("Could not join", "RoomGone");
        case SessionTrouble::RoomClosed:
            return ShowMessage("Could not join", "RoomClosed");
        case SessionTrouble::NameTaken:
            return ShowMessage("Could not create the room", "RoomNameTaken");
    }
}

// ---- Online and offline

void MultiplayerMenu::SetMultiPlayerMode() {
    Launcher().isCoop = true;
    Launcher().isPVP = Launcher().isEditor = false;
    AppSettings::instance->GameMode = Mode::MultiPlayer;
    AppSettings::instance->isSinglePlayer = false;
    // Without an address there is nothing to connect to, and an old connection must not linger. An
    // attempt under way is left to finish, so calling this repeatedly does not start it over.
    if (!ServerChoice::Address())
        Launcher().Disconnect();
    else if (!network->Client().IsConnecting())
        Launcher().ConnectToLobby();
}

void MultiplayerMenu::SetSinglePlayerMode() {
    // Goes offline only on the change from multiplayer. A second call finds SinglePlayer already
    // there and leaves the network alone.
    if (std::exchange(AppSettings::instance->GameMode, Mode::SinglePlayer) == Mode::MultiPlayer)
        network->PlayOffline();
    LeaveRoomForVoices(false);
}

void MultiplayerMenu::SelectRegion(const std::string& region) {
    // Choosing comes before reconnecting, as SetMultiPlayerMode reads the address of whatever is
    // chosen by then.
    ServerChoice::Choose(region);
    Launcher().Disconnect();
    SetMultiPlayerMode();
}

// ---- Starting

std::vector<std::string> MultiplayerMenu::LevelsFor(GameType mode) const {
    // Two lists keep the order of `levelAssets` within each group. With A made for the mode, B
    // having it among its `moreModes`, and C made for it, the result is A, C, B. RulesPicker does
    // not offer a mode for which this is empty.
    std::vector<std::string> scenes, others;
    for (const LevelAssets& assets : levelAssets) {
        const AppSettings::LevelsData* level = AppSettings::instance->GetLevel(assets.sceneName);
        // Lessons, which are for one alone, are only in the campaign.
        if (!level || level->maxPlayers == 1 || assets.sceneName == LobbyLevel ||
            !AppSettings::CanBePlayed(*level))
            continue;
        if (level->defaultGameMode == NameOf(mode))
            AddOnce(scenes, assets.sceneName);
        else if (Contains(assets.moreModes, mode))
            AddOnce(others, assets.sceneName);
    }
    scenes.insert(scenes.end(), others.begin(), others.end());
    return scenes;
}

void MultiplayerMenu::SelectLevel(const std::string& sceneName) {
    // What is not named here takes SessionMap's defaults, and SelectMap overwrites every part of
    // the selection, so nothing of a players' map chosen earlier stays behind.
    SelectMap({.level = sceneName, .title = AppSettings::instance->GetMapName(sceneName)});
}

void MultiplayerMenu::SelectMap(const SessionMap& map) {
    selectedLevel = map.level;
    mapUID = map.uid;
    mapTitle = map.title;
    maxPlayers = map.maxPlayers;
    planetId = map.planetId;
}

void MultiplayerMenu::TellChoice(const SessionMap& map) {
    if (!MainMenuController::IsInLobby() || !network->Room().IsMaster())
        return;
    // The id is sent even when it is empty, which erases that of a players' map chosen before. The
    // level is sent only without an id, so whoever reads these must look at NextMap first.
    ValueTable choice{RoomKeys::NextMap.Is(map.uid), RoomKeys::NextTitle.Is(map.title)};
    if (map.uid.empty())
        choice.insert(RoomKeys::NextLevel.Is(map.level));
    network->Client().SetRoomProperties(choice);
}

void MultiplayerMenu::CreateGame(const NewRoom& room) {
    // An offline room does not count as created, so a player who is in one can still open a
    // session. Further presses while one is being made do nothing.
    const bool hasCreated = network->Client().IsOnline() && network->Client().IsInRoom();
    if (creating.IsDone() && !Launcher().isCreatingGame && !hasCreated)
        creating = Start(ConnectAndCreate(room));
}

// Takes the room by value, because the routine goes on after its caller has returned and a
// temporary there is gone.
Routine MultiplayerMenu::ConnectAndCreate(NewRoom room) {
    SetMultiPlayerMode();
    if (network->Client().IsConnecting())
        ShowMessage("Connecting...", ServerChoice::Chosen());
    // Ends on failure as well as on success, hence the question below whether one is online.
    co_await Until([] { return !network->Client().IsConnecting(); });
    MainMenuController::instance->genericPanel->Close();
    if (!network->Client().IsOnline()) {
        const bool isOther = *CorePhotonLauncher::isOtherVersion;
        const auto words = &LocalizationManager::GetText;
        noInternetConnectionPanelSp->SetTitle(words(isOther ? "ServerIsOtherVersion" : "NetworkError"));
        noInternetConnectionPanelSp->SetText(words(isOther ? "OtherVersionAdvice" : "NobodyCanJoin"));
        // Kept without being run: PlayAlone runs it if the player agrees, and nothing has been
        // made if not.
        prepareAlone = room.prepare;
        co_return noInternetConnectionPanelSp->Open();
    }
    // Runs before the selection is read, so that a level or map chosen in it is the one that gets
    // played.
    if (room.prepare && !room.prepare())
        co_return;
    SetCurrentLevel(selectedLevel);
    // A mission counts as single player although its session is online; the second flag tells the
    // two apart.
    AppSettings::instance->isSinglePlayer = *MatchRoster::isOpenMission = room.isMission;
    AppSettings::instance->currentPlanetID = planetId;
    if (!room.isMission)
        LeaveRoomForVoices(true);
    Launcher().JoinRandom = false;
    TellOthers(room, selectedLevel);
    // The session begins in the lobby's scene and under its title, but the map's id still goes
    // along. By that OnFirstFrame knows there to open the players' maps. TellOthers has been given
    // the real level.
    const std::string level = room.meetsInLobby ? LobbyLevel : selectedLevel;
    if (room.privateName.empty())
        Launcher().CreatePublicSession(level, room.roomPswd, mapUID, room.meetsInLobby ? level : mapTitle,
                                       maxPlayers);
    else
        Launcher().CreatePrivateSession(room.privateName,
                                        {level, mapUID, room.meetsInLobby ? level : mapTitle, maxPlayers});
}

void MultiplayerMenu::StartOfflineGame() {
    // Otherwise a routine still waiting for its connection could create a session in the middle of
    // the offline match.
    creating.Stop();
    LeaveRoomForVoices(false);
    AppSettings& settings = *AppSettings::instance;
    SetCurrentLevel(selectedLevel);
    settings.isSinglePlayer = true;
    settings.currentPlanetID = planetId;
    settings.gameState = GameState::WaitingToStart;
    // The properties below need a room. An offline one that exists already is used again; an
    // online one, or none at all, is replaced.
    if (network->Client().IsOnline() || !network->Client().IsInRoom())
        network->PlayOffline();
    network->Client().SetRoomProperties(MapProperties({selectedLevel, mapUID, mapTitle}));
    MainMenuController::instance->Visit(selectedLevel);
}

void MultiplayerMenu::StartSinglePlayerGame(MatchSettings::Difficulty difficulty, bool allowOtherPlayers) {
    AppSettings& settings = *AppSettings::instance;
    settings.difficulty = difficulty;
    settings.PrepareSoloMatch(selectedLevel);
    // Comes after PrepareSoloMatch, which knows only the scene: a players' map has a mode of its
    // own, and that must win. If the map is not found, the mode stays as prepared.
    if (const std::optional<MapRecords::World> map = mapUID.empty() ? std::nullopt : FindMap(mapUID))
        ChooseMode(map->mainGameMode);
    if (allowOtherPlayers)
        NewcomerQuestion::AskBefore([this] { CreateGame({.isMission = true}); });
    else
        StartOfflineGame();
}

void MultiplayerMenu::PlayAlone() {
    noInternetConnectionPanelSp->Close();
    // The preparation put off by ConnectAndCreate happens now. False leaves the player in the menu
    // with nothing started.
    if (prepareAlone && !prepareAlone())
        return;
    // StartOfflineGame does not touch GameMode, which is still MultiPlayer from the failed
    // attempt.
    SetSinglePlayerMode();
    StartOfflineGame();
}

void MultiplayerMenu::ChooseServer() {
    MainMenuController::instance->OpenTab(Section::Join, "Rooms");
}

void MultiplayerMenu::JoinByName(const Ref<TextField>& input) {
    const std::string name = CleanName(input->Get());
    // Cleaning can leave nothing of what was typed; the field then simply takes the input again.
    if (name.empty())
        Typing::Current().Edit(input);
    else if (!network->Client().IsOnline())
        Tell(SessionTrouble::NoConnection);
    else
        CorePhotonLauncher::EnterRoom({.name = name});
}

void MultiplayerMenu::LoadLevelFromRoom() {
    // Pressing again during the handshake must not send the properties and start the preloading a
    // second time.
    if (!network->Room().IsMaster() || Launcher().object.Get<MapHandShake>()->IsUnderWay())
        return;
    LastGame::Keep();
    AppSettings& settings = *AppSettings::instance;
    settings.gameState = GameState::WaitingToStart;
    settings.currentPlanetID = planetId;
    ChooseMode(settings.gameType);
    const SessionMap map{selectedLevel, mapUID, mapTitle, maxPlayers};
    ValueTable properties = SessionProperties(map, PasswordCheck::IsProtected());
    properties.insert(RoomKeys::Seed.Is(0));
    // The room has to know the map before PreloadMap sets off the handshake. Once that is through,
    // LoadLevelWithClientsReady follows.
    network->Client().SetRoomProperties(properties);
    Launcher().SizeRoomFor(map);
    Launcher().PreloadMap();
}

// The next scene's name doubles as the mark: a level's name there means that one is leaving, while
// the menu and the first start do not count.
bool MultiplayerMenu::HasSetOff() {
    const std::string& next = *CoreSceneLoader::LoadSceneName;
    return next != CoreSceneLoader::MenuScene && next != CoreSceneLoader::FirstStart;
}

void MultiplayerMenu::LoadLevelWithClientsReady() {
    // Reads the selection anew, so it must not change between LoadLevelFromRoom and this.
    SetCurrentLevel(selectedLevel);
    CoreSceneLoader::instance->LoadSceneLoader(selectedLevel);
}

// ---- For the rows

void MultiplayerMenu::AskForPassword(CoreCustomServerButtonController& row) {
    selectedRow = row;
    enterPinPanel->Open();
    const Ref<TextField> input = enterPinPanel->object.GetBelow<TextField>();
    // What was typed for another row must not be offered for this one.
    input->SetText("");
    Typing::Current().Edit(input);
}

void MultiplayerMenu::SetRoomPassword() {
    const Ref<TextField> input = enterPinPanel->object.GetBelow<TextField>();
    // The dialog stays open until there is something to check.
    if (input->Get().empty())
        return Typing::Current().Edit(input);
    enterPinPanel->Close();
    // The row may be gone from the list by now; what was typed is then dropped.
    if (selectedRow)
        selectedRow->CheckRoomPassword(input);
}

void MultiplayerMenu::OpenLoadoutWarningPanel(CoreCustomServerButtonController& row) {
    selectedRow = row;
    std::string weapons;
    // Reads the controller's current world and not the row, so that must already be the row's map.
    // The comma goes before all but the first: "A" and "B" become "A, B".
    for (const std::string& weapon : CommunityMapsUIController::instance->thisWorld.allowedWeapons)
        weapons += (weapons.empty() ? "" : ", ") + weapon;
    allowedLoadoutWarningTxt->SetPlainText(weapons);
    loadoutWarningPanel->Open();
}

void MultiplayerMenu::AcceptLoadout() {
    // Closed before the row is clicked again, so that IsAskingFor is already false for it.
    loadoutWarningPanel->Close();
    if (selectedRow)
        selectedRow->RowClicked();
}

bool MultiplayerMenu::IsAskingFor(const CoreCustomServerButtonController& row) const {
    // `selectedRow` outlives its dialogs, so the row alone does not show that a question is still
    // open.
    return selectedRow.Get() == &row && (enterPinPanel->IsOpen() || loadoutWarningPanel->IsOpen());
}

// The reference points into `levelAssets` or `defaultMapImage` and holds only as long as those are
// unchanged.
const std::string& MultiplayerMenu::GetMapImage(const std::string& sceneName) const {
    const auto found = std::ranges::find(levelAssets, sceneName, &LevelAssets::sceneName);
    return found == levelAssets.end() ? defaultMapImage.name : found->image.name;
}
