#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/network/RemoteCalls.h"
#include "engine/network/SceneFollower.h"
#include "engine/network/SharedObjects.h"
#include "engine/network/SharedReferences.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/rooms/Allowance.h"
#include "engine/rooms/RoomClient.h"

/// Where a room service listens.
struct ServiceAddress {
    std::string host;
    int port = 5055;
};

/// Who owns a new object: the player who creates it, or the room, for which only the master may.
enum class OwnedBy { Me, Room };

/// The game's place among other players: its connection, its room, and the objects that it shares with them.
///
///     network->PlayerEntered.Add(*this, &Doorman::Greet);
///     if (network->Room().IsMaster())
///         network->Create("Crate", place, Quaternion(), OwnedBy::Room);
class Network : public System, private RoomListener {
public:
    Network();

    // ---- The connection

    /// In place of any connection before; it joins the lobby by `Client().WatchRooms()`. Only games of the
    /// same `version` meet.
    void Connect(const ServiceAddress& address, const std::string& version);
    /// Into a room of its own, which outlasts scenes. All works when this returns; the events follow in the
    /// next frame.
    void PlayOffline(const RoomOptions& options = {});
    /// The objects that were created in a room go when this player is out of it, for whatever reason.
    void Disconnect();
    /// Makes the line to a service: over UDP, unless a test puts its own here.
    std::function<std::unique_ptr<Link>(const ServiceAddress&)> dial;

    /// For the connection's state, the shared clock, the lobby, entering and leaving, nick and properties.
    RoomClient& Client() { return client; }
    /// Its players, master and properties.
    const KnownRoom& Room() const { return client.Room(); }
    /// To name a player in a call. None when there is no such player, or no longer.
    Ref<NetworkPlayer> Player(int number) const { return references.Player(number); }

    // ---- Objects

    /// Creates an object from a template, for all who are in the room and who will come. Its `OnCreated` and
    /// `OnNetworkCreated` have run here when this returns. Outside of rooms it is only created here.
    Ref<SceneObject> Create(const std::string& templateName, Vector3 position, Quaternion rotation,
                            OwnedBy owner = OwnedBy::Me, const ValueList& data = {});
    /// For everybody. False, and nothing happens, unless this player is its owner or the master, and for a
    /// view further down in a created object. What is free and somebody else's work is only hidden here until
    /// the master has agreed (`NetworkView::endsFor`).
    bool Destroy(SceneObject& object);
    /// Who has sent the remote call that is running now; this player when none is.
    Sender Caller() const;

    // ---- Scenes

    /// As the master: every networked object ends, and all players load the scene, later ones too. False,
    /// and nothing happens, for others or when there is no such scene.
    bool LoadScene(const std::string& name);
    /// The room's scene is on its way here; what concerns its objects waits till then.
    bool IsLoadingScene() const;
    /// Switched off, this player stays where it is, unless it has asked for the scene itself.
    void FollowScenes(bool on) { follower.isOn = on; }

    // ---- What happens, at the start of a frame. See `RoomListener` for when.

    Event<> Connected;
    Event<Ending> Disconnected;
    Event<> RoomListChanged;
    Event<> RoomEntered;
    Event<Refusal> EntryRefused;
    Event<Ending> RoomLeft;
    Event<> RoomChanged;
    /// Of a player, or of the room (0).
    Event<int, const ValueTable&> PropertiesChanged;
    Event<const RoomPlayer&> PlayerEntered;
    Event<const RoomPlayer&, Ending> PlayerLeft;
    Event<> MasterChanged;
    /// The room has another scene, and loading it begins.
    Event<> SceneChanged;
    /// A player has the room's scene.
    Event<int> PlayerInScene;
    /// What a player has sent by `RoomClient::SendVoice`.
    Event<int, std::string_view> VoiceArrived;

private:
    friend class NetworkView;

    void Receive() override;
    void Send() override;
    void SendStates();
    /// Returns how many bytes it takes.
    std::size_t SendStateOf(NetworkView& view);
    void SendInTurn(std::vector<Ref<NetworkView>>& views);

    void OnConnected() override { Connected.Raise(); }
    void OnDisconnected(Ending why) override { Disconnected.Raise(why); }
    void OnRoomListChanged() override { RoomListChanged.Raise(); }
    void OnRoomEntered() override;
    void OnEntryRefused(Refusal why) override { EntryRefused.Raise(why); }
    void OnRoomLeft(Ending why) override;
    void OnRoomChanged() override { RoomChanged.Raise(); }
    void OnPropertiesChanged(int player, const ValueTable& changes) override;
    void OnPlayerEntered(const RoomPlayer& player) override { PlayerEntered.Raise(player); }
    void OnPlayerLeft(const RoomPlayer& player, Ending why) override;
    void OnMasterChanged() override { MasterChanged.Raise(); }
    void OnSceneChanged() override;
    void OnPlayerInScene(int player) override { PlayerInScene.Raise(player); }
    void OnObjectCreated(const RoomObject& object, const std::optional<ValueList>& data) override;
    void OnObjectDestroyed(int view) override;
    void OnOwnerChanged(int view) override;
    void OnCalled(const RoomCall& call) override;
    void OnState(int view, double time, const ValueList& state) override;
    void OnVoice(int player, std::string_view sound) override { VoiceArrived.Raise(player, sound); }

    void Complain(int player, const std::string& text);
    static void TellCreated(const Ref<SceneObject>& object, const ValueList& data);

    SharedReferences references{objects, client};
    RoomClient client{*this, references};
    SharedObjects objects{client};
    SceneFollower follower{client};
    RemoteCalls calls{client, follower};
    /// How many there were about each player.
    std::map<int, int> complaints;
    /// In real time.
    double nextStates = 0, nextUrgentStates = 0;
    /// In bytes a second, for states of what others have made. It is well below what the service takes from a
    /// guest; a master may have got a whole army from the one before.
    Allowance forOthersAsGuest{32 * 1024, 0.2, 0}, forOthersAsMaster{192 * 1024, 0.2, 0};
    /// The view that was sent last of these.
    int lastInTurn = 0;
};

inline PerGame<Network> network;
