#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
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
class Network : public System {
public:
    Network();
    ~Network() override;

    // ---- The connection

    /// In place of any connection before; it joins the lobby by `Client().WatchRooms()`. Only games of the
    /// same `version` meet.
    void Connect(const ServiceAddress& address, const std::string& version);
    /// Into a room of its own, which outlasts scenes. All works when this returns; the events follow in the
    /// next frame.
    void PlayOffline(const RoomOptions& options = {});
    void Disconnect();
    /// Makes the line to a service: over UDP, unless a test puts its own here.
    std::function<std::unique_ptr<Link>(const ServiceAddress&)> dial;

    /// For the connection's state, the shared clock, the lobby, entering and leaving, nick and properties.
    RoomClient& Client();
    /// Its players, master and properties.
    const KnownRoom& Room() const;

    // ---- Objects

    /// Creates an object from a template, for all who are in the room and who will come. Its `OnCreated` and
    /// `OnNetworkCreated` have run here when this returns. Outside of rooms it is only created here.
    Ref<SceneObject> Create(const std::string& templateName, Vector3 position, Quaternion rotation,
                            OwnedBy owner = OwnedBy::Me, const ValueList& data = {});
    /// For everybody. False, and nothing happens, unless this player is its owner or the master.
    bool Destroy(SceneObject& object);
    /// Who has sent the remote call that is running now; this player when none is.
    Sender Caller() const;

    // ---- Scenes

    /// As the master: every networked object ends, and all players load the scene, later ones too. False,
    /// and nothing happens, for others or when there is no such scene.
    bool LoadScene(const std::string& name);
    /// The room's scene is on its way here; what concerns its objects waits till then.
    bool IsLoadingScene() const;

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
};

inline PerGame<Network> network;
