/*
 * Turns what the player wants of a session into calls on the network, and the network's news into
 * scenes and messages. The wish is kept in joinsLobby, JoinRandom, CreatePublic, CreatePrivate and
 * JoinRoomName; it is carried out at once when online, and otherwise by OnConnectedToMaster after
 * Connect. EnterRoom instead leaves the room's name for the loader scene. Whoever creates a game
 * is marked by isCreatingGame, so that OnJoinedRoom loads the level. Failures on the way in end in
 * GiveUp, which drops the wish and goes back to the menu.
 */
#include "game/multiplayer/sessions/CorePhotonLauncher.h"

#include <algorithm>

#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Create.h"
#include "engine/panels/TextField.h"
#include "engine/rooms/MastersWord.h"
#include "engine/rooms/Person.h"
#include "engine/text/Strings.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/foundation/user/Anonymous.h"
#include "game/foundation/user/CoreUser.h"
#include "game/match/GameControllerBase.h"
#include "game/match/PlayerRecord.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/MapHandShake.h"
#include "game/multiplayer/sessions/RoomBrowser.h"
#include "game/multiplayer/sessions/ServerChoice.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

constexpr const char* CreatingPublicSession = "<Color=Green>Creating PUBLIC session</Color>";

RoomClient& Client() {
    return network->Client();
}

bool IsMultiPlayer() {
    return AppSettings::instance->GameMode == AppSettings::GameNetWorkModeTypes::MultiPlayer;
}

bool IsSceneCalled(const std::string& name) {
    return Game::Current()->scenes.Active().Name() == name;
}

/// Unless it is the avatar that was just created for this room.
void ForgetOldAvatar() {
    const Ref<NetworkView> avatar =
        NetworkView::Find(PlayerKeys::CViewId.Of(network->Room().Me()).value_or(0));
    if (!avatar)
        Client().SetMyProperties({PlayerKeys::CViewId.IsGone()});
}

/// What strangers see of the room, and what decides a match.
ValueList WrittenByMaster() {
    // BeginGame puts these names into the room under MastersWord. A key added to ListedKeys is
    // included without a change here.
    ValueList names{PlayerKeys::Kills.name, PlayerKeys::Score.name, RoomKeys::BotCount.name, "Bot#Kills",
                    "Bot#Score"};
    names.insert(names.end(), ListedKeys().begin(), ListedKeys().end());
    return names;
}

// NoneOpen does not get this far, as OnEntryRefused deals with it first. Every refusal without a
// case of its own is told as a room that is gone.
SessionTrouble TroubleOf(Refusal why) {
    switch (why) {
        case Refusal::NameTaken:
            return SessionTrouble::NameTaken;
        case Refusal::Full:
            return SessionTrouble::RoomFull;
        case Refusal::Closed:
            return SessionTrouble::RoomClosed;
        default:
            return SessionTrouble::RoomGone;
    }
}

}  // namespace

void CorePhotonLauncher::Describe(ClassOf<CorePhotonLauncher>& it) {
    it.Inherits<SessionFeedback>();
    it.Field("_gameVersion", &CorePhotonLauncher::_gameVersion);
    it.Field("maxPlayersPerRoom", &CorePhotonLauncher::maxPlayersPerRoom);
    it.Field("AutoSyncScene", &CorePhotonLauncher::AutoSyncScene);
    it.Field("AlwaysOn", &CorePhotonLauncher::AlwaysOn);
    it.Field("SkipStart", &CorePhotonLauncher::SkipStart);
    it.Field("JoinRandom", &CorePhotonLauncher::JoinRandom);
    it.Field("CreatePublic", &CorePhotonLauncher::CreatePublic);
    it.Field("CreatePrivate", &CorePhotonLauncher::CreatePrivate);
    it.Field("JoinRoomName", &CorePhotonLauncher::JoinRoomName);
    it.Event("ConnectedEvent", &CorePhotonLauncher::ConnectedEvent);
    it.Event("DisconnectedEvent", &CorePhotonLauncher::DisconnectedEvent);
    it.Event("onJoinedLobby", &CorePhotonLauncher::onJoinedLobby);
    it.Method("Connect", &CorePhotonLauncher::Connect);
    it.Method("Disconnect", &CorePhotonLauncher::Disconnect);
}

void CorePhotonLauncher::OnCreated() {
    // Set before anything else, as EnterRoom and GiveUp are static and reach the launcher through
    // it.
    instance = *this;
    if (!SkipStart)
        network->FollowScenes(AutoSyncScene);
    // The handlers are added even with SkipStart, which only holds back the following of scenes
    // and the work of OnFirstFrame.
    network->Connected.Add(*this, &CorePhotonLauncher::OnConnectedToMaster);
    network->RoomListChanged.Add(*this, &CorePhotonLauncher::OnReceivedRoomListUpdate);
    network->RoomEntered.Add(*this, &CorePhotonLauncher::OnJoinedRoom);
    network->EntryRefused.Add(*this, &CorePhotonLauncher::OnEntryRefused);
    network->PlayerEntered.Add(*this, &CorePhotonLauncher::OnPlayerEntered);
    network->PlayerLeft.Add(*this, &CorePhotonLauncher::OnPlayerLeft);
    network->RoomLeft.Add(*this, &CorePhotonLauncher::OnLeftRoom);
    network->Disconnected.Add(*this, &CorePhotonLauncher::OnDisconnected);
    network->MasterChanged.Add(*this, &CorePhotonLauncher::KeepNameOfRoom);
    network->PropertiesChanged.Add(*this, &CorePhotonLauncher::KeepNameOfRoom);
}

// The list calls the room after its master, also when that is another one by now.
void CorePhotonLauncher::KeepNameOfRoom() {
    const std::string& nick = network->Room().Me().nick;
    // The comparison ends a circle: writing the name changes a property, which calls this method
    // again, and the second time the name is already right. If Ann leaves and Bob becomes master,
    // Bob's game writes "Bob" once.
    if (Client().IsOnline() && network->Room().IsMaster() && RoomKeys::PlayerName.Read() != nick)
        RoomKeys::PlayerName.Write(nick);
}

void CorePhotonLauncher::OnFirstFrame() {
    if (SkipStart)
        return;
    // Comes before the launcher may switch itself off, so that name and avatar are set in any case
    // where SkipStart is not.
    Introduce();
    CoreUser::instance->userNameChangedEvent.Add(*this, &CorePhotonLauncher::RefreshUserName);
    if (!AlwaysOn && !AppSettings::instance->DebugMode)
        return SetEnabled(false);
    // Alone, the player still needs a room. One that was entered before this frame gets its
    // OnJoinedRoom by hand; otherwise PlayOffline provides it.
    if (!IsMultiPlayer()) {
        // Who plays alone is never put into a stranger's room.
        if (Client().IsInRoom())
            OnJoinedRoom();
        else
            network->PlayOffline();
    } else if (Client().IsConnected()) {
        ShowButtons(true);
        if (Client().IsInRoom())
            ShowRoom();
    }
}

// ---- The connection

void CorePhotonLauncher::Connect() {
    ShowConnecting();
    // When already online nothing more happens here and the wish is not looked at, which is why
    // the callers in this class test IsOnline themselves and then act at once.
    if (Client().IsOnline())
        return;
    const std::optional<ServiceAddress> address = ServerChoice::Address();
    if (!address)
        return GiveUp(SessionTrouble::NoConnection);
    LogFeedback("PhotonLauncher -> Connect() --> Connecting...");
    // Has to be set before the call, since OnConnectedToMaster ignores the news of a connection
    // without it.
    isConnecting = true;
    // With isInLobby cleared, the first list of the new connection raises onJoinedLobby again.
    isInLobby = *isOtherVersion = false;
    network->Connect(*address, Version());
}

// With a game version of "1", a protocol of 3 and a current version of "2.5" this gives "1.3 2.5".
// A change in any of the three makes another version.
std::string CorePhotonLauncher::Version() const {
    return _gameVersion + "." + std::to_string(ProtocolVersion) + " " + AppSettings::instance->CurrentVersion;
}

// The other wishes are cleared so that none is left over for a later EnterAsAsked. joinsLobby
// makes OnConnectedToMaster ask for the list instead of a room.
void CorePhotonLauncher::ConnectToLobby() {
    JoinRandom = CreatePublic = CreatePrivate = false;
    JoinRoomName.clear();
    joinsLobby = true;
    if (Client().IsOnline())
        GetListOfRooms();
    else
        Connect();
}

void CorePhotonLauncher::Disconnect() {
    network->Disconnect();
    isInLobby = *isOtherVersion = false;
    ShowButtons(false);
    // Raised here for a disconnection that was asked for; OnDisconnected does not raise it.
    DisconnectedEvent.Raise();
}

void CorePhotonLauncher::LeaveSession() {
    sessionPassword->clear();
    // Who plays offline is a host, and the panels would offer what hosts may do.
    if (const Ref<LoadingCompositorManager> screen = LoadingCompositorManager::instance)
        screen->ShowAtOnce();
    // The loading screen is up before this call, because from here on the player is a host
    // offline, and the panels would show it.
    network->PlayOffline();
    // Who presses twice is on the way already, and the scene with its loader is going.
    if (const Ref<CoreSceneLoader> loader = CoreSceneLoader::instance)
        loader->LoadMainMenu();
}

// Keeps the reason in trouble and forgets the wish, or the next Connect would try the same again.
// It is static, so it clears the fields through instance, which must exist.
void CorePhotonLauncher::GiveUp(SessionTrouble why) {
    *trouble = why;
    sessionPassword->clear();
    instance->isCreatingGame = instance->JoinRandom = instance->CreatePublic = instance->CreatePrivate =
        false;
    instance->JoinRoomName.clear();
    // An offline room does not count, as who plays alone is in one too. Somebody already in the
    // menu and in no online room stays there, without the menu being loaded again.
    const bool isInRoomWithOthers = Client().IsOnline() && Client().IsInRoom();
    if (isInRoomWithOthers || !IsSceneCalled(CoreSceneLoader::MenuScene))
        LeaveSession();
}

void CorePhotonLauncher::RefreshUserName() {
    Client().SetNick(OrAnonymous(CleanName(CoreUser::instance->GetNickName())));
}

// Called before rooms are entered or created, and it may run twice on the way, as in EnterAsAsked
// with a private map. Inside a room the pass and the record are left alone, since the record then
// belongs to the match being played.
void CorePhotonLauncher::Introduce() {
    RefreshUserName();
    if (!Client().IsInRoom()) {
        Client().SetMyProperties({{PassProperty, ServerChoice::Pass()}});
        // The side and the scores of another room's match would be taken for those of this one.
        Client().SetMyProperties(ForgottenRecord());
    }
    Client().SetMyProperties(AvatarProperties());
}

// ---- Entering and creating

void CorePhotonLauncher::ConnectToRoom(const std::string& roomName) {
    // The exchange lets a map left by MeetIn count once. Whoever brings a map creates the room
    // under this name; whoever brings none joins it.
    if (const auto map = std::exchange(*mapToBring, nullptr))
        return CreatePrivateSession(roomName, *map);
    joinsLobby = false;
    Client().SetMyProperties({PlayerKeys::CViewId.IsGone()});
    if (roomName.empty())
        return;
    // JoinRoomName is the last thing EnterAsAsked looks at, so any of these three would win over
    // it.
    JoinRandom = CreatePublic = CreatePrivate = false;
    JoinRoomName = roomName;
    if (Client().IsOnline())
        EnterAsAsked();
    else
        Connect();
}

void CorePhotonLauncher::ConnectToRoom(const Ref<TextField>& input) {
    ConnectToRoom(std::string(Trimmed(input->Get())));
}

// Prepares the entry but does not join: the name, the flag and the password wait in static members
// while the loader scene is loaded. Nothing happens while a game is being created or the player is
// in an online room; an offline room is no hindrance.
void CorePhotonLauncher::EnterRoom(const ListedRoom& room, const std::string& password) {
    if (instance->isCreatingGame || (Client().IsOnline() && Client().IsInRoom()))
        return;
    *sessionPassword = password;
    // The room's rules are taken before the loading screen opens, since its tip depends on the
    // mode.
    GetRoomProperties(room.properties);
    CoreSceneLoader::LoadSceneName->clear();
    // Its tip is one for the room's mode.
    CoreSceneLoader::instance->ShowLoadingScreen();
    *CoreSceneLoader::ConnectingToGame = true;
    *CoreSceneLoader::RoomName = room.name;
    CoreSceneLoader::instance->LoadSyncScene(CoreSceneLoader::LoaderScene);
}

void CorePhotonLauncher::MeetIn(const std::string& roomName, const ServiceAddress& place,
                                const std::optional<SessionMap>& map) {
    *ServerChoice::visited = place;
    *mapToBring = map ? std::make_shared<const SessionMap>(*map) : nullptr;
    AppSettings::instance->GameMode = AppSettings::GameNetWorkModeTypes::MultiPlayer;
    // Out of any other room, and off another service.
    network->PlayOffline();
    // Works only after PlayOffline, because EnterRoom turns back while the player is in an online
    // room. With only a name given, no rules are known yet; OnJoinedRoom takes them from the room
    // itself.
    EnterRoom({.name = roomName});
}

void CorePhotonLauncher::GetRoomProperties(const ValueTable& room) {
    TakeRules(room);
}

void CorePhotonLauncher::CreatePublicSession(const std::string& level, const std::string& pswd,
                                             const std::string& uid, const std::string& mapTitle,
                                             int maxPlayers) {
    // Unlike CreatePrivateSession this does not connect by itself: CreateGame gives up when the
    // player is not online.
    CreatePublic = true;
    CreatePrivate = joinsLobby = false;
    CreateGame(level, pswd, uid, mapTitle, maxPlayers);
}

void CorePhotonLauncher::CreateGame(const std::string& level, const std::string& pswd, const std::string& uid,
                                    const std::string& mapTitle, int maxPlayers) {
    if (!Client().IsOnline())
        return GiveUp(SessionTrouble::NoConnection);
    // A second press, while the first room is still being made or is already entered, does
    // nothing.
    if (isCreatingGame || Client().IsInRoom())
        return;
    LogFeedback(CreatingPublicSession);
    *sessionPassword = pswd;
    // The password must be stored by now, as BeginGame reads it to decide whether the room is
    // guarded.
    RoomOptions options = BeginGame({level, uid, mapTitle, maxPlayers});
    options.listed = ListedKeys();
    Client().CreateRoom("", options);
}

void CorePhotonLauncher::CreatePrivateSession(const std::string& roomName, const SessionMap& map) {
    JoinRoomName = roomName;
    // Copied and kept, because the room may be created only after a connection has been made, when
    // the caller's map can be gone.
    privateMap = std::make_shared<const SessionMap>(map);
    JoinRandom = CreatePublic = joinsLobby = false;
    CreatePrivate = true;
    if (Client().IsOnline())
        EnterAsAsked();
    else
        Connect();
}

// BeginGame makes every room hidden, and this is the step that shows it. A room without listed
// keys stays hidden, as does a private one. Size and openness are passed on unchanged.
void CorePhotonLauncher::ListRoomUnlessPrivate() {
    const RoomOptions& room = network->Room().Options();
    if (!room.isVisible && !*isPrivate && !room.listed.empty())
        Client().ChangeRoom(room.maximum, room.isOpen, true);
}

void CorePhotonLauncher::SizeRoomFor(const SessionMap& map) const {
    const KnownRoom& room = network->Room();
    // The limit never falls below the number of players present: if the map allows 4 and 6 are in
    // the room, it becomes 6.
    const int maximum = std::max<int>(MaximumPlayers(map, maxPlayersPerRoom), std::ssize(room.Players()));
    Client().ChangeRoom(maximum, room.Options().isOpen, room.Options().isVisible);
}

// Shared by public and private games. Introduce comes first, as it refreshes the nick that is
// written below as the room's name. The mark isCreatingGame is what later makes OnJoinedRoom load
// the level.
RoomOptions CorePhotonLauncher::BeginGame(const SessionMap& map) {
    Introduce();
    isCreatingGame = true;
    AppSettings::instance->gameState = GameState::WaitingToStart;
    RoomOptions options{.maximum = MaximumPlayers(map, maxPlayersPerRoom),
                        .isVisible = false,
                        .isGuarded = !sessionPassword->empty(),
                        .properties = SessionProperties(map, !sessionPassword->empty())};
    options.properties[RoomKeys::PlayerName.name] = network->Room().Me().nick;
    options.properties[MastersWord] = WrittenByMaster();
    return options;
}

// The first wish that is set wins, in the order of the branches. With none set the player is
// introduced and simply stays online.
void CorePhotonLauncher::EnterAsAsked() {
    Introduce();
    if (JoinRandom) {
        Client().JoinAnyRoom();
    } else if (CreatePublic) {
        LogFeedback(CreatingPublicSession);
        // This room does not go through BeginGame, so isCreatingGame is not set and OnJoinedRoom
        // loads no level for it.
        Client().CreateRoom("", {.maximum = maxPlayersPerRoom,
                                 .properties = {RoomKeys::Level.Is("Desert"), RoomKeys::Mode.Is("Co-op")},
                                 .listed = {RoomKeys::Level.name, RoomKeys::Mode.name}});
    } else if (CreatePrivate) {
        LogFeedback("<Color=Green>Creating PRIVATE session</Color> " + WithoutTags(JoinRoomName));
        // Without a map, or with one that names no level, it is a bare hidden room, and again no
        // level is loaded on entry.
        RoomOptions options = !privateMap || privateMap->level.empty()
                                  ? RoomOptions{.maximum = maxPlayersPerRoom, .isVisible = false}
                                  : BeginGame(*privateMap);
        options.properties.insert(RoomKeys::Private.Is(true));
        options.listed = ListedKeys();
        Client().CreateRoom(JoinRoomName, options);
    } else if (!JoinRoomName.empty()) {
        LogFeedback("<Color=Green>Joining " + WithoutTags(JoinRoomName) + " session...</Color> ");
        Client().JoinRoom(JoinRoomName);
    }
}

void CorePhotonLauncher::PreloadMap() {
    // The object that carries the launcher must also have a MapHandShake.
    object.Get<MapHandShake>()->PreloadMap();
}

// ---- The list of rooms

void CorePhotonLauncher::GetListOfRooms() {
    if (feedbackText)
        feedbackText->SetText(feedbackText->Get() + "getting room list...");
    // The rooms do not come back from this call; they arrive through OnReceivedRoomListUpdate.
    Client().WatchRooms();
}

void CorePhotonLauncher::OnReceivedRoomListUpdate() {
    // The first list after connecting counts as the arrival in the lobby. isInLobby keeps this to
    // one time, and later lists only refresh the browser.
    if (joinsLobby && !isInLobby && Client().IsOnline()) {
        isInLobby = true;
        LogInfo("Joined Lobby > room length : " + std::to_string(Client().Rooms().size()));
        ShowLobby();
        Introduce();
        onJoinedLobby.Raise();
    }
    // Lists may come in a scene without a browser. ShowGames and ChangeCurrentPage do not test for
    // that, so they may be called only where there is one.
    if (RoomBrowser::instance) {
        ClearFeedback();
        RoomBrowser::instance->Refresh();
    }
}

void CorePhotonLauncher::ShowGames() {
    RoomBrowser::instance->ShowGames();
}

void CorePhotonLauncher::ChangeCurrentPage(int increase) {
    RoomBrowser::instance->ChangeCurrentPage(increase);
}

// ---- What the service tells. The news of one connection may come when the next has begun.

void CorePhotonLauncher::OnConnectedToMaster() {
    if (!isConnecting || !Client().IsOnline())
        return;
    ServerChoice::NoteAnswer();
    LogFeedback("OnConnectedToMaster: Next -> try to Join Random Room");
    // A wish for the lobby goes before all others, so every method that wants a room has to clear
    // joinsLobby.
    if (joinsLobby)
        GetListOfRooms();
    else
        EnterAsAsked();
}

// Also called by OnFirstFrame for a room that was entered earlier, so it must not count on a fresh
// entry.
void CorePhotonLauncher::OnJoinedRoom() {
    const KnownRoom& room = network->Room();
    isInLobby = false;
    // Only online rooms are noted, so an offline one does not replace the room a player may want
    // to return to.
    if (Client().IsOnline())
        ServerChoice::NoteRoom(room.Name());
    // The master's own settings are the rules; everybody else takes them from the room, and does
    // so before ConnectedEvent tells the listeners.
    if (room.IsMaster())
        ForgetOldAvatar();
    else
        TakeRules(NetUtils::RoomProperties());
    ConnectedEvent.Raise();
    LogFeedback("<Color=Green>OnJoinedRoom</Color> with " + std::to_string(room.Players().size()) +
                " Player(s)");
    ShowRoom();
    // Who plays alone is in a room too.
    if (SoundManager::instance && room.Players().size() > 1)
        SoundManager::instance->PlayConnectedToRoom();
    const std::optional<std::string> level = RoomKeys::Level.Read();
    // The exchange clears the mark even if the room names no level, so it cannot work on the next
    // room. Only the one who created the game starts loading here.
    if (std::exchange(isCreatingGame, false) && level)
        CoreSceneLoader::instance->LoadSceneLoader(*level);
}

void CorePhotonLauncher::OnEntryRefused(Refusal why) {
    // Finding no open room is no failure: it is the answer to JoinAnyRoom, and a room of one's own
    // is created instead. Any other refusal ends the attempt.
    if (why != Refusal::NoneOpen)
        return GiveUp(TroubleOf(why));
    LogFeedback("<Color=Red>No room created yet</Color>: Next -> Create a new Room");
    Client().CreateRoom("", {.maximum = maxPlayersPerRoom});
}

void CorePhotonLauncher::OnPlayerEntered(const RoomPlayer& player) {
    ShowRoom();
    // There may be no controller yet, for instance while the player is still in the lobby.
    if (ZelvorPlayerController::instance)
        ZelvorPlayerController::instance->NewPlayerConnected(player);
}

void CorePhotonLauncher::OnPlayerLeft(const RoomPlayer& player, Ending) {
    ShowRoom();
    if (ZelvorPlayerController::instance)
        ZelvorPlayerController::instance->PlayerDisconnected(player);
}

void CorePhotonLauncher::OnLeftRoom() {
    // If a new connection or room has begun by the time this news comes, its password must not be
    // wiped.
    if (Client().IsConnecting() || Client().IsInRoom())
        return;
    sessionPassword->clear();
    if (!IsMultiPlayer() || IsSceneCalled(CoreSceneLoader::MenuScene) || IsSceneCalled("MainMenu2"))
        return;
    // During a match the player gets an alert and stays in the scene. In the loader scene there is
    // nothing to stay for, so the attempt is given up.
    if (GameControllerBase::instance)
        Create(*Template("DisconnectAlert"));
    else if (IsSceneCalled(CoreSceneLoader::LoaderScene))
        GiveUp(SessionTrouble::NoConnection);
}

void CorePhotonLauncher::OnDisconnected(Ending why) {
    if (Client().IsConnecting() || Client().IsOnline())
        return;
    *isOtherVersion = why == Ending::OtherVersion;
    // Has to be read before the next line clears isCreatingGame, or a connection lost while
    // creating a game would go unnoticed.
    const bool wasOnTheWayIn = isCreatingGame || IsSceneCalled(CoreSceneLoader::LoaderScene);
    isConnecting = isInLobby = isCreatingGame = false;
    sessionPassword->clear();
    if (Client().IsConnected())
        return;
    ShowDisconnected();
    if (SoundManager::instance)
        SoundManager::instance->PlayDisConnectedFromRoom();
    // Leaving by choice is no trouble. Any other ending on the way in brings the player back to
    // the menu with the reason, while one during a match is left to OnLeftRoom.
    if (wasOnTheWayIn && why != Ending::Left)
        GiveUp(SessionTrouble::NoConnection);
}
