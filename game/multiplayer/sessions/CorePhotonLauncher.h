#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/rooms/RoomData.h"
#include "game/multiplayer/sessions/SessionFeedback.h"
#include "game/multiplayer/sessions/SessionTrouble.h"

struct ServiceAddress;
struct SessionMap;
class TextField;

/// The way into sessions and out of them: connects to the room service, creates and joins rooms, and answers
/// whatever the service tells. Every scene has its own, from the template "Session launcher"; there
/// `PasswordCheck`, `MapHandShake` and `JourneyTakeOver` stand beside it.
class CorePhotonLauncher : public Component, public SessionFeedback {
public:
    static void Describe(ClassOf<CorePhotonLauncher>& it);

    static inline Instance<CorePhotonLauncher> instance;
    /// Of the room that this player is in or on the way to. It is never written anywhere.
    static inline PerGame<std::string> sessionPassword;
    /// That room is not listed. Its master goes by this, not by what guests could write into the room.
    static inline PerGame<bool> isPrivate;
    /// The chosen server has refused this game, since one of them is older.
    static inline PerGame<bool> isOtherVersion{false};
    /// What the main menu is to tell, once it is there.
    static inline PerGame<std::optional<SessionTrouble>> trouble;

    // ---- The connection

    /// To the region that the player has chosen, unless online already. What follows is said by `JoinRandom`,
    /// `CreatePublic`, `CreatePrivate` and `JoinRoomName`.
    void Connect();
    /// The same, and then nothing but the list of rooms.
    void ConnectToLobby();
    void Disconnect();
    /// Out of any session, and to the main menu. The others play on.
    static void LeaveSession();
    /// The same for a player who has not got in; the menu then tells why.
    static void GiveUp(SessionTrouble why);
    void RefreshUserName();
    /// Only games of the same version meet: others would not understand each other's calls.
    std::string Version() const;

    // ---- Entering rooms. Whoever is refused comes to the main menu, and is told why.

    /// Connects first if need be. The room's scene then comes by itself.
    void ConnectToRoom(const std::string& roomName);
    void ConnectToRoom(const Ref<TextField>& input);
    /// From a menu: takes the room's settings, and joins it behind the loading screen. Not for who is in
    /// another by now, or creating one.
    static void EnterRoom(const ListedRoom& room, const std::string& password = "");
    /// For two who have found each other, from wherever they are: a room of that name on that service,
    /// whichever the player has chosen. Who brings a map creates it, with the rules in the settings;
    /// strangers can't find it.
    static void MeetIn(const std::string& roomName, const ServiceAddress& place,
                       const std::optional<SessionMap>& map);
    /// Takes a room's rules into the settings.
    static void GetRoomProperties(const ValueTable& room);

    // ---- Creating rooms, with the rules in the settings. The creator then loads the level.

    /// `maxPlayers` counts for players' maps only. The room is listed once its level runs.
    void CreatePublicSession(const std::string& level, const std::string& pswd, const std::string& uid,
                             const std::string& mapTitle, int maxPlayers);
    void CreateGame(const std::string& level, const std::string& pswd, const std::string& uid,
                    const std::string& mapTitle, int maxPlayers);
    /// Only those find it who know its name. Without a level it stays in this scene, and has no rules.
    void CreatePrivateSession(const std::string& roomName, const SessionMap& map);
    /// For the master, once the room's level runs.
    static void ListRoomUnlessPrivate();
    /// For the master: as many may come as that map takes. All who are in the room keep their places.
    void SizeRoomFor(const SessionMap& map) const;

    /// In the lobby, as the master: the level is loaded as soon as all have its map.
    void PreloadMap();

    // ---- The list of rooms, which `RoomBrowser` shows

    void GetListOfRooms();
    void OnReceivedRoomListUpdate();
    void ShowGames();
    void ChangeCurrentPage(int increase);

    // Set by the scene.
    /// Part of the version. That of the build is the rest.
    std::string _gameVersion = "1";
    /// Where no level says how many.
    int maxPlayersPerRoom = 4;
    /// This player comes along into whatever scene the master loads.
    bool AutoSyncScene = true;
    /// Otherwise it works only for makers, in `DebugMode`.
    bool AlwaysOn = true;
    bool SkipStart = false;

    // Set by whoever calls `Connect`.
    bool JoinRandom = false;
    bool CreatePublic = false;
    bool CreatePrivate = false;
    std::string JoinRoomName;

    // Set by the menu: which sessions the player looks for.
    bool isCoop = false;
    bool isPVP = false;
    bool isEditor = false;

    // Set by the launcher.
    bool isConnecting = false;
    bool isCreatingGame = false;
    /// The list of rooms has come, and is kept up to date.
    bool isInLobby = false;

    /// A room was entered.
    Event<> ConnectedEvent;
    /// By `Disconnect`.
    Event<> DisconnectedEvent;
    Event<> onJoinedLobby;

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    void Introduce();
    void EnterAsAsked();
    RoomOptions BeginGame(const SessionMap& map);

    void OnConnectedToMaster();
    void OnJoinedRoom();
    void OnEntryRefused(Refusal why);
    void OnPlayerEntered(const RoomPlayer& player);
    void OnPlayerLeft(const RoomPlayer& player, Ending why);
    void OnLeftRoom();
    void OnDisconnected(Ending why);
    /// The list calls a room by its host.
    void KeepNameOfRoom();

    bool joinsLobby = false;
    std::shared_ptr<const SessionMap> privateMap;
    /// For the launcher of the next scene.
    static inline PerGame<std::shared_ptr<const SessionMap>> mapToBring;
};
