#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/rooms/Link.h"
#include "engine/rooms/RoomListener.h"
#include "engine/rooms/SharedClock.h"
#include "engine/rooms/Views.h"

class LocalService;

/// A game's place in a room, online or offline. It keeps the room's players, properties and owners up to date,
/// and takes calls, objects and states to the others.
///
/// A frame begins with `Update`, which hands what has arrived to the listener, and ends with `Flush`. Changes
/// that this client makes read back at once. Outside of rooms, all that needs one does nothing.
class RoomClient {
public:
    /// Both must outlive the client.
    RoomClient(RoomListener& listener, const References& references);
    ~RoomClient();
    RoomClient(const RoomClient&) = delete;

    // ---- The connection

    /// To a service, instead of any connection before. `game` is the game's name and version: others are not
    /// met.
    void Connect(std::unique_ptr<Link> newLink, const std::string& game);
    /// Into a room of its own inside this process. All is in place when this returns; the listener hears of it
    /// in the next `Update`.
    void PlayOffline(const RoomOptions& options = {});
    void Disconnect();

    /// First in every frame, with the real time since the last. What the listener throws comes out here, and
    /// the next call goes on behind it.
    void Update(double seconds);
    /// Last in every frame: sends the states.
    void Flush();

    bool IsConnecting() const { return phase == Phase::Connecting; }
    /// Also when offline.
    bool IsConnected() const { return phase > Phase::Connecting; }
    /// Others can be met.
    bool IsOnline() const { return IsConnected() && !offline; }
    bool IsInRoom() const { return phase == Phase::InRoom; }

    /// In seconds, the same for all in the room.
    double Time() const { return clock.Time(); }
    /// To the service and back, in seconds.
    float RoundTrip() const { return clock.RoundTrip(); }

    // ---- The lobby

    /// Fills `Rooms` and keeps it up to date, until a room is entered or this is called with false.
    void WatchRooms(bool isWatching = true);
    const std::vector<ListedRoom>& Rooms() const { return rooms; }

    // Each is answered by `OnRoomEntered` or `OnEntryRefused`. Until then, and within a room, they do nothing.

    /// Without a name the service finds one.
    void CreateRoom(const std::string& name, const RoomOptions& options = {});
    void JoinRoom(const std::string& name);
    /// The fullest that is visible, open and not full.
    void JoinAnyRoom();
    /// After a lost connection and a new `Connect`: back to the room, though it may be closed by now, under
    /// the same nick and with the same properties, but with a new number.
    void ReturnToRoom();
    bool CanReturn() const { return !lostKey.empty(); }
    void LeaveRoom();

    // ---- The room and its players

    const std::string& RoomName() const { return roomName; }
    /// With the current properties.
    const RoomOptions& Options() const { return options; }
    /// In the order of entering, the same for all.
    const std::map<int, RoomPlayer>& Players() const { return players; }
    /// A null pointer when nobody here has this number, or no longer.
    const RoomPlayer* FindPlayer(int number) const;
    /// Also outside of rooms, then with the number 0.
    const RoomPlayer& Me() const;
    /// The number of the player who has been here longest; it acts for the room.
    int Master() const { return views.master; }
    bool IsMaster() const { return IsInRoom() && Master() == Me().number; }

    void SetNick(const std::string& nick);
    /// Each writes the named properties, and takes away those that are none. One's own can be set before a
    /// room is entered, and stay for the next one.
    void SetMyProperties(const ValueTable& changes);
    void SetRoomProperties(const ValueTable& changes);
    /// Those of others, as the master.
    void SetPlayerProperties(int player, const ValueTable& changes);

    // As the master; from others these do nothing.

    void ChangeRoom(int maximum, bool isOpen, bool isVisible);
    void RemovePlayer(int player);
    /// All players, this one included, are told by `OnSceneChanged` to load it. Every networked object ends.
    void LoadScene(const std::string& name);

    // ---- The scene

    const std::string& Scene() const { return scene; }
    /// To be called after `OnRoomEntered` and after every `OnSceneChanged`, once the room's scene is there. Till
    /// then all that concerns its objects waits, in order.
    void SceneIsReady();

    // ---- Networked objects

    /// Tells the others to create an object, and gives it its view id; the caller creates its own. The owner is
    /// this player or, from the master, the room (0). Returns 0 outside of rooms.
    int Create(RoomObject object, const std::optional<ValueList>& data = {});
    /// Of created objects the first view. False, and nothing happens, when somebody else owns it.
    bool Destroy(int view);
    /// Gives a view to a player or the room, or takes it. False, and nothing happens, when this player may not.
    bool SetOwner(int view, int owner);

    /// The number of a player, or 0 for the room.
    int OwnerOf(int view) const { return views.OwnerOf(view); }
    /// Owned by this player, or by the room while it is the master.
    bool IsMine(int view) const { return IsInRoom() && views.Controls(Me().number, view); }

    // Calls of one sender arrive in order, whatever their views and receivers.

    enum class Keep { No, ForLaterPlayers };
    /// A call to all goes out by this, and then runs here by the caller's own hand.
    void CallOthers(int view, const std::string& method, const ValueList& arguments, Keep keep = Keep::No);
    /// Also to this player, in the next `Update`.
    void CallMaster(int view, const std::string& method, const ValueList& arguments);
    void CallPlayer(int player, int view, const std::string& method, const ValueList& arguments);

    /// What others need to follow a view that is this player's own. Send it again and again: it may be lost.
    void SendState(int view, const ValueList& state);

    // ---- Voice

    /// Up to 1200 bytes of sound to all who hear this group; everybody hears group 0.
    void SendVoice(int group, std::string_view sound);
    void HearGroups(const std::vector<int>& groups);

private:
    enum class Phase { Apart, Connecting, Connected, Entering, InRoom };

    void On(const Welcome& notice);
    void On(const TimeTold& notice);
    void On(const RoomsListed& notice);
    void On(const EntryRefused& notice);
    void On(const RoomEntered& notice);
    void On(const RoomEnded& notice);
    void On(const RoomChanged& notice);
    void On(const PropertiesChanged& notice);
    void On(const NickChanged& notice);
    void On(const PlayerEntered& notice);
    void On(const PlayerLeft& notice);
    void On(const SceneChanged& notice);
    void On(const PlayerInScene& notice);
    void On(const ObjectCreated& notice);
    void On(const ObjectsDestroyed& notice);
    void On(const OwnerChanged& notice);
    void On(const Called& notice);
    void On(const StatesSent& notice);
    void On(const VoiceSent& notice);

    void Take(const std::string& message);
    bool MustWait(const Notice& notice) const;
    /// The listener hears it after the message that is being taken in, or in the next `Update`.
    void Tell(std::function<void()> news) { untold.push_back(std::move(news)); }
    void TellAll();
    void Send(const Request& request, Delivery delivery = Delivery::Reliable);
    void SendStates();
    void Enter(const Request& request);
    void Call(int receiver, int view, const std::string& method, const ValueList& arguments);
    void SetProperties(int player, ValueTable& table, const ValueTable& changes);
    int FindFreeViews(int count);
    void Forget(int view);
    void ForgetScene();
    void ForgetRoom();
    void End(Ending why);
    Newcomer Introduction() const { return {Me().nick, Me().properties}; }
    RoomPlayer& MyData() { return IsInRoom() ? players.at(myNumber) : loner; }

    RoomListener& listener;
    const References& references;
    std::unique_ptr<LocalService> offline;
    std::unique_ptr<Link> link;
    std::deque<std::function<void()>> untold;
    SharedClock clock;
    double nextAsking = 0;
    Phase phase = Phase::Apart;
    std::vector<ListedRoom> rooms;

    std::string roomName;
    RoomOptions options;
    std::map<int, RoomPlayer> players;
    int myNumber = 0;
    /// This player while it is in no room.
    RoomPlayer loner;
    std::string key, lostRoom, lostKey;
    /// Rooms that were left but have not said goodbye: what still comes from them is void.
    int leaving = 0;
    /// How many of this client's changes the service has not confirmed. Until it has, changes by others to the
    /// same thing are older, and are left out.
    std::map<std::pair<int, std::string>, int> openWrites;
    std::map<int, int> openOwners;

    std::string scene;
    bool isLoading = false;
    std::deque<std::string> waiting;
    Views views;
    int nextView = 0;

    struct Received {
        int player;
        double time;
    };
    std::unordered_map<int, Received> lastStates;
    std::string states;
};
