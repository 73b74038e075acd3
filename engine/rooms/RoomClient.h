#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/rooms/Bundle.h"
#include "engine/rooms/KnownRoom.h"
#include "engine/rooms/Link.h"
#include "engine/rooms/SharedClock.h"

class LocalService;

/// A game's way into rooms, online or offline. It finds, creates and enters them, and takes the calls,
/// objects and states of this player to the others. What has arrived is told to a `RoomListener`.
///
/// A frame begins with `Update` and ends with `Flush`. What needs a room does nothing while there is none.
class RoomClient {
public:
    /// Both must outlive the client.
    RoomClient(RoomListener& listener, const References& references);
    ~RoomClient();
    RoomClient(const RoomClient&) = delete;
    RoomClient& operator=(const RoomClient&) = delete;

    // ---- The connection

    /// To a service, instead of any connection before. `game` is the game's name and version: others are not
    /// met.
    void Connect(std::unique_ptr<Link> newLink, const std::string& game);
    /// Into a room of its own inside this process. All is in place when this returns; the listener hears of
    /// it in the next `Update`.
    void PlayOffline(const RoomOptions& options = {});
    void Disconnect();

    /// First in every frame, with the real time since the last. What the listener throws comes out here, and
    /// the next call goes on behind it.
    void Update(double seconds);
    /// Last in every frame: sends the states, and the calls, objects and properties of the frame as one.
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
    /// How many more there are of games of other versions, which this one can't enter.
    int RoomsElsewhere() const { return elsewhere; }

    // Each is answered by `OnRoomEntered` or `OnEntryRefused`. Until then, and within a room, they do
    // nothing.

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

    /// Its players, properties and scene, and who owns what.
    const KnownRoom& Room() const { return room; }

    void SetNick(const std::string& nick);
    // Each writes the named properties, and takes away those that are none. One's own can be set before a
    // room is entered, and stay for the next one.
    void SetMyProperties(const ValueTable& changes);
    void SetRoomProperties(const ValueTable& changes);
    /// Those of others, as the master.
    void SetPlayerProperties(int player, const ValueTable& changes);

    // As the master; from others these do nothing.

    void ChangeRoom(int maximum, bool isOpen, bool isVisible);
    void RemovePlayer(int player);
    /// Whoever enters from now on is a stranger until it is let in; see `RoomOptions::isGuarded`.
    void GuardRoom(bool isGuarded);
    void LetIn(int player);
    /// All players, this one included, are told by `OnSceneChanged` to load it. Every networked object ends.
    void LoadScene(const std::string& name);

    /// Before it is loaded: the room has gone on to another one, and `OnSceneChanged` comes again at once.
    bool IsSceneOutdated();
    /// To be called after `OnRoomEntered` and after every `OnSceneChanged`, once the room's scene is there.
    /// Till then all that concerns its objects waits, in order.
    void SceneIsReady();

    // ---- Networked objects

    /// Tells the others to create an object, and gives it its view id; the caller creates its own. The owner
    /// is this player or, from the master, the room (0). Returns 0 while there is no room.
    int Create(RoomObject object, const std::optional<ValueList>& data = {});
    /// Of created objects the first view. False, and nothing happens, when somebody else owns it.
    bool Destroy(int view);
    /// Gives a view to a player or the room, or takes it. False, and nothing happens, when this player may
    /// not.
    bool SetOwner(int view, int owner);

    // Calls of one sender arrive in order, whatever their views and receivers.

    /// `Latest`: for later players, in place of the earlier call of this name on this view.
    enum class Keep { No, ForLaterPlayers, Latest };
    /// A call to all goes out by this, and then runs here by the caller's own hand.
    void CallOthers(int view, const std::string& method, const ValueList& arguments, Keep keep = Keep::No);
    /// Also to this player, in the next `Update`.
    void CallMaster(int view, const std::string& method, const ValueList& arguments);
    void CallPlayer(int player, int view, const std::string& method, const ValueList& arguments);

    /// What others need to follow a view that is this player's own. Send it again and again: it may be lost.
    /// Returns how many bytes it takes.
    std::size_t SendState(int view, const ValueList& state);

    // ---- Voice

    /// Up to 1200 bytes of sound to all who hear this group; everybody hears group 0.
    void SendVoice(int group, std::string_view sound);
    void HearGroups(const std::vector<int>& groups);

private:
    enum class Phase { Apart, Connecting, Connected, Entering, InRoom };

    void On(const Welcome& notice);
    void On(const TimeTold& notice);
    void On(const RoomsListed& notice);
    void On(const ::RoomsElsewhere& notice);
    void On(const EntryRefused& notice);
    void On(const RoomEntered& notice);
    void On(const RoomEnded& notice);
    void On(const SceneChanged& notice);
    void On(const StatesSent& notice);

    /// False when the rest has to wait for the next frame.
    bool TakeAll();
    /// What has waited comes before what arrives; false when there is nothing.
    bool TakeNext(std::string& message);
    bool Receive(std::string& message);
    void Take(const std::string& message);
    /// Some notices are about a room that this client has left, or come before the one that they belong to.
    bool IsExpected(const Notice& notice) const;
    bool MustWait(const Notice& notice) const;

    void Send(const Request& request, Delivery delivery = Delivery::Reliable);
    void SendBundle();
    void SendStates();
    void Enter(const Request& request);
    void Call(int receiver, int view, const std::string& method, const ValueList& arguments);
    void SetProperties(int player, const ValueTable& changes);
    void LetGoOfRoom(Ending why);
    void End(Ending why);
    Newcomer Introduction() const { return {room.Me().nick, room.Me().properties}; }

    RoomListener& listener;
    const References& references;
    std::unique_ptr<LocalService> offline;
    std::unique_ptr<Link> link;
    /// Links that are saying goodbye; no frame waits for that.
    std::vector<std::unique_ptr<Link>> parting;
    Phase phase = Phase::Apart;
    SharedClock clock;
    double nextAsking = 0;
    std::vector<ListedRoom> rooms;
    int elsewhere = 0;

    KnownRoom room;
    std::string key, lostRoom, lostKey;
    /// Rooms that were left but have not said goodbye: what still comes from them is void.
    int leaving = 0;
    bool isLoading = false;
    /// Messages for the scene that is being loaded.
    std::deque<std::string> waiting;
    /// Of what has arrived, the rest of a bundle, and what was looked at ahead of its turn.
    std::deque<std::string> arrived;
    Bundle bundle;
    std::string states;
    /// When the others hear again that this player is still there, though nothing happens.
    double nextSign = 0;
};
