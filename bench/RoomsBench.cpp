#include <benchmark/benchmark.h>
#include <enet/enet.h>
#include <time.h>

#include <string>
#include <utility>
#include <vector>

#include "engine/Game.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/NetworkBody.h"
#include "engine/objects/Create.h"
#include "engine/physics/RigidBody.h"
#include "engine/rooms/EnetService.h"

// What the room service costs on top of the network library: both relay the same traffic, eight players a
// room who tell each other where they are.

namespace {

constexpr int RoomSize = 8;
constexpr int ClientCount = 1600;
constexpr double UpdatesInASecond = 1 / SecondsBetweenStates;

/// What an object sends whose view observes one component of this class.
template <class Stream>
ValueList StatesOf() {
    const TemporaryFolder folder;
    Game game({.contentFolder = folder.Path(), .dataFolder = folder.Path()});
    ValueList state;
    game.Do([&] {
        const Ref<SceneObject> object = CreateEmpty("Mover");
        object->Add<RigidBody>();
        object->Add<Stream>()->WriteState(state);
    });
    return {Value(state)};
}

template <class Stream = NetworkTransform>
std::string MovingObject(int view) {
    static const std::string values = PackValues(StatesOf<Stream>());
    std::string states;
    AddState(states, {view, values});
    return states;
}

class RoomRelay {
public:
    static constexpr bool HasRooms = true;
    void Serve() { service.Serve(0); }
    int Port() const { return service.Port(); }
    long TakeSent() { return service.TakeReport().sent; }

private:
    EnetService service{{.port = 0, .mostClientsPerAddress = 4095, .limits = SendingLimits::None()}};
};

/// Hands every packet to the other seven, and knows nothing else.
class BareRelay {
public:
    static constexpr bool HasRooms = false;
    BareRelay() {
        // As the service does, since the size has its price.
        for (const ENetSocketOption buffer : {ENET_SOCKOPT_RCVBUF, ENET_SOCKOPT_SNDBUF})
            enet_socket_set_option(host->socket, buffer, 8 * 1024 * 1024);
    }
    void Serve() {
        ENetEvent event;
        for (int left = enet_host_service(host.get(), &event, 0); left > 0;
             left = enet_host_check_events(host.get(), &event)) {
            if (event.type == ENET_EVENT_TYPE_CONNECT)
                SetUp(event.peer, LongestSilence);
            if (event.type == ENET_EVENT_TYPE_RECEIVE)
                Relay(*event.peer, *event.packet);
        }
    }
    int Port() const { return host->address.port; }
    long TakeSent() { return std::exchange(sent, 0); }

private:
    void Relay(const ENetPeer& sender, ENetPacket& received) {
        ENetPacket* packet = enet_packet_create(received.data, received.dataLength, 0);
        const int first = sender.incomingPeerID / RoomSize * RoomSize;
        for (int i = first; i < first + RoomSize; ++i)
            if (i != sender.incomingPeerID && enet_peer_send(&host->peers[i], 1, packet) == 0)
                ++sent;
        if (packet->referenceCount == 0)
            enet_packet_destroy(packet);
        enet_packet_destroy(&received);
    }

    const ENetAddress address{.host = ENET_HOST_ANY, .port = 0};
    EnetHost host = OpenHost(&address, EnetServiceSettings().mostClients);
    long sent = 0;
};

/// All players of all rooms, on one host. Relay and players take turns, so that only the relay is measured.
template <class Relay>
class Crowd {
public:
    Crowd() {
        ENetAddress address{.port = static_cast<enet_uint16>(relay.Port())};
        enet_address_set_host(&address, "127.0.0.1");
        for (Client& client : clients) {
            client.peer = Connect(*host, address);
            client.message = Pack(StatesSent{1, 1000, {MovingObject(FirstViewOf(1))}});
            // One after the other, so that the bare relay knows them by their order.
            while (client.peer->state != ENET_PEER_STATE_CONNECTED)
                TakeTurns();
        }
        if (Relay::HasRooms)
            for (int i = 0; i < ClientCount; ++i)
                EnterRoom(i);
        // Until everybody has heard of everybody.
        for (int i = 0; i < 2'000; ++i)
            TakeTurns();
    }

    /// The next player says where it is. Those who follow each other are in different rooms.
    void SendNext() {
        constexpr int RoomCount = ClientCount / RoomSize;
        const int place = turn % RoomCount * RoomSize + turn / RoomCount;
        turn = (turn + 1) % ClientCount;
        const Client& client = clients[static_cast<std::size_t>(place)];
        Send(client, Delivery::State, client.message);
    }
    void Serve() {
        ENetEvent event;
        while (enet_host_service(host.get(), &event, 0) > 0)
            Handle(event);
    }

    Relay relay;

private:
    struct Client {
        ENetPeer* peer = nullptr;
        int number = 0;
        std::string message;
    };

    void TakeTurns() {
        Serve();
        relay.Serve();
    }

    void EnterRoom(int place) {
        Client& client = clients[static_cast<std::size_t>(place)];
        const std::string room = std::to_string(place / RoomSize);
        Send(client, Delivery::Reliable, Pack(Hello{.game = "bench"}));
        Send(client, Delivery::Reliable,
             place % RoomSize == 0 ? Pack(CreateRoom{{}, room, {}}) : Pack(JoinRoom{{}, room}));
        while (client.number == 0)
            TakeTurns();
        const int view = FirstViewOf(client.number);
        Send(client, Delivery::Reliable, Pack(SceneIsReady{}));
        Send(client, Delivery::Reliable, Pack(CreateObject{{.view = view, .owner = client.number}, {}}));
        client.message = Pack(SendStates{1000, {MovingObject(view)}});
    }

    void Send(const Client& client, Delivery delivery, const std::string& message) {
        enet_peer_send(client.peer, static_cast<enet_uint8>(delivery), MakePacket(delivery, message));
    }

    void Handle(const ENetEvent& event) {
        if (event.type != ENET_EVENT_TYPE_RECEIVE)
            return;
        Client& client = clients[static_cast<std::size_t>(event.peer - host->peers)];
        if (client.number == 0 && event.channelID == static_cast<int>(Delivery::Reliable)) {
            const Notice notice =
                UnpackNotice({reinterpret_cast<const char*>(event.packet->data), event.packet->dataLength});
            if (const RoomEntered* entered = std::get_if<RoomEntered>(&notice))
                client.number = entered->myNumber;
        }
        enet_packet_destroy(event.packet);
    }

    EnetHost host = OpenHost(nullptr, ClientCount);
    std::vector<Client> clients{ClientCount};
    int turn = 0;
};

double WorkedSeconds() {
    timespec used;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
    return static_cast<double>(used.tv_sec) + static_cast<double>(used.tv_nsec) * 1e-9;
}

/// What a relay has done, and in how much of a core's time.
struct Work {
    double batches = 0;
    double messages = 0;
    double seconds = 0;

    double Rate() const { return messages / seconds; }
};

/// So many messages arrive while the relay was busy or asleep, and go to seven others each.
template <class Relay>
void RelayBatch(Crowd<Relay>& crowd, long count, Work& work) {
    crowd.relay.TakeSent();
    for (int i = 0; i < count; ++i)
        crowd.SendNext();
    crowd.Serve();
    const double start = WorkedSeconds();
    long sent = 0;
    for (int tries = 0; sent < count * (RoomSize - 1) && tries < 100; ++tries) {
        crowd.relay.Serve();
        sent += crowd.relay.TakeSent();
    }
    // What was relayed leaves with the next turn.
    crowd.relay.Serve();
    work.seconds += WorkedSeconds() - start;
    work.messages += static_cast<double>(sent);
    crowd.Serve();
}

template <class Relay>
void RelayBatches(long count, Work& work) {
    Crowd<Relay> crowd;
    // All clients ping twice a second, in a burst: a shorter time would hold one of them or none, by chance.
    constexpr double Seconds = 2;
    for (const double end = work.seconds + Seconds; work.seconds < end; ++work.batches)
        RelayBatch(crowd, count, work);
}

/// The two take turns, each time built anew: load on the machine and luck with memory then hit both alike.
void RelayMessages(benchmark::State& state) {
    Work ofRooms, ofBare;
    for (auto _ : state) {
        RelayBatches<RoomRelay>(state.range(0), ofRooms);
        RelayBatches<BareRelay>(state.range(0), ofBare);
    }
    state.counters["relayed_per_core_second"] = ofRooms.Rate();
    state.counters["players_per_core"] = ofRooms.Rate() / (UpdatesInASecond * (RoomSize - 1));
    state.counters["share_of_bare"] = ofRooms.Rate() / ofBare.Rate();
    state.counters["us_in_relay"] = 1e6 * ofRooms.seconds / ofRooms.batches;
}
BENCHMARK(RelayMessages)->Arg(1)->Arg(20)->Arg(400)->Iterations(2)->Unit(benchmark::kSecond);

/// Takes messages and does nothing with them.
class NoCarrier : public Carrier {
public:
    void Send(std::span<const int> connections, Delivery, std::string_view) override {
        sent += static_cast<long>(connections.size());
    }
    void Drop(int, Ending) override {}
    long sent = 0;
};

/// What the rooms alone add to the time that a message takes.
void RelayWithoutNetwork(benchmark::State& state) {
    NoCarrier carrier;
    RoomHost host(carrier, SendingLimits::None());
    for (int player = 1; player <= RoomSize; ++player) {
        host.Connect(player, 1);
        host.Receive(player, Pack(Hello{.game = "bench"}));
        host.Receive(player, player == 1 ? Pack(CreateRoom{{}, "room", {}}) : Pack(JoinRoom{{}, "room"}));
        host.Receive(player, Pack(SceneIsReady{}));
    }
    const int view = FirstViewOf(1);
    host.Receive(1, Pack(CreateObject{{.view = view, .owner = 1}, {}}));
    const std::string message = Pack(SendStates{1000, {MovingObject(view)}});
    // The news of the object waits to be bundled.
    host.Flush();
    carrier.sent = 0;
    for (auto _ : state)
        host.Receive(1, message);
    if (carrier.sent != static_cast<long>(state.iterations()) * (RoomSize - 1))
        state.SkipWithError("Not all messages were relayed");
}
BENCHMARK(RelayWithoutNetwork);

void BytesOfAMovingObject(benchmark::State& state) {
    std::string object;
    for (auto _ : state)
        benchmark::DoNotOptimize(object = MovingObject(FirstViewOf(RoomSize)));
    state.counters["transform"] = static_cast<double>(object.size());
    state.counters["rigid_body"] =
        static_cast<double>(MovingObject<NetworkBody>(FirstViewOf(RoomSize)).size());
    state.counters["rest_of_message"] =
        static_cast<double>(Pack(StatesSent{RoomSize, 60'000, {object}}).size() - object.size());
}
BENCHMARK(BytesOfAMovingObject);

}  // namespace
