#include "engine/rooms/EnetService.h"

#include <enet/enet.h>

#include <algorithm>
#include <cerrno>
#include <system_error>
#include <thread>

namespace {

/// Room for the messages of many clients that come at the same moment.
constexpr int SocketBuffer = 8 * 1024 * 1024;

/// Most of the work is packets, and each round makes some for every client: with 10 a core carries a fifth
/// fewer rooms. Longer ones would be felt.
constexpr std::chrono::milliseconds BetweenRounds(15);
/// ENet reads no more at once.
constexpr enet_uint32 MostRead = 256;

/// Free places behind the last that is taken. ENet looks at every place for each packet that it sends to anybody.
constexpr std::size_t SparePlaces = 256;

/// For all clients together, in bytes. Beyond it none may have much.
constexpr std::size_t MostWaiting = 512 * 1024 * 1024;

/// ENet takes it from `enet_host_service` to the callback.
struct GatedEvent : ENetEvent {
    EnetGate* gate;
};

int PassOver(ENetHost* host, ENetEvent* event) {
    return !static_cast<GatedEvent*>(event)->gate->LetsIn(*host);
}

EnetHost Open(const EnetServiceSettings& settings) {
    const ENetAddress address{.host = ENET_HOST_ANY, .port = static_cast<enet_uint16>(settings.port)};
    EnetHost host = OpenHost(&address, settings.mostClients);
    if (!host)
        throw std::system_error(errno, std::generic_category(),
                                "Cannot listen on UDP port " + std::to_string(settings.port));
    enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, SocketBuffer);
    enet_socket_set_option(host->socket, ENET_SOCKOPT_SNDBUF, SocketBuffer);
    host->duplicatePeers = static_cast<std::size_t>(settings.mostClientsPerAddress);
    host->maximumPacketSize = LongestNotice;
    host->maximumWaitingData = 2 * LongestNotice;
    host->intercept = PassOver;
    return host;
}

int ConnectionOf(const ENetPeer& peer) {
    return peer.incomingPeerID + 1;
}

}  // namespace

EnetService::EnetService(const EnetServiceSettings& settings)
    : longestSilence(settings.longestSilence),
      largestBacklog(settings.largestBacklog),
      host(Open(settings)),
      places(host->peerCount),
      gate(places, settings.datagramsPerSecond * settings.mostClientsPerAddress),
      queues(places),
      rooms(*this, settings.limits) {}

EnetService::~EnetService() {
    for (std::size_t i = 0; i < host->peerCount; ++i)
        if (host->peers[i].state == ENET_PEER_STATE_CONNECTED)
            enet_peer_disconnect_now(&host->peers[i], NumberOf(Ending::ServiceEnded));
}

void EnetService::Serve(int longestWait) {
    // What comes in between two rounds is read together: to wake up for each packet would cost more than to
    // handle it, and nothing goes out earlier for it.
    if (!hasMoreToRead)
        std::this_thread::sleep_until(
            std::min(lastRound + BetweenRounds,
                     std::chrono::steady_clock::now() + std::chrono::milliseconds(longestWait)));
    GatedEvent event{{}, &gate};
    const enet_uint32 readBefore = host->totalReceivedPackets;
    int left = enet_host_service(host.get(), &event, 0);
    // It also stops for each who comes or goes. Were the rest to wait then, many newcomers would hold up everybody.
    const bool hasStopped = left > 0 && event.type != ENET_EVENT_TYPE_RECEIVE;
    hasMoreToRead = hasStopped || host->totalReceivedPackets - readBefore >= MostRead;
    const auto now = std::chrono::steady_clock::now();
    rooms.Step(std::chrono::duration<double>(now - std::exchange(last, now)).count());
    for (; left > 0; left = enet_host_check_events(host.get(), &event)) {
        const int connection = ConnectionOf(*event.peer);
        if (event.type == ENET_EVENT_TYPE_CONNECT) {
            SetUp(event.peer, longestSilence);
            rooms.Connect(connection, event.peer->address.host);
        } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
            const Ending why = event.data == 0 ? Ending::Lost : Ending::Left;
            report.lost += why == Ending::Lost;
            queues[event.peer->incomingPeerID].Clear();
            rooms.Disconnect(connection, why);
        } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
            ++report.received;
            rooms.Receive(connection,
                          {reinterpret_cast<const char*>(event.packet->data), event.packet->dataLength});
            enet_packet_destroy(event.packet);
        }
    }
    if (now - lastRound >= BetweenRounds) {
        lastRound = now;
        MakeRound();
    }
    if (now - lastWeighing >= std::chrono::seconds(1)) {
        lastWeighing = now;
        GiveUpLaggards();
    }
}

void EnetService::MakeRound() {
    rooms.Flush();
    std::size_t taken = 0;
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) {
        if (peer.state != ENET_PEER_STATE_DISCONNECTED)
            taken = peer.incomingPeerID + 1u;
        if (peer.state == ENET_PEER_STATE_CONNECTED || peer.state == ENET_PEER_STATE_DISCONNECT_LATER) {
            queues[peer.incomingPeerID].Pass(peer);
            HurryResends(peer);
            ForgetLostPieces(peer);
        } else if (peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT) {
            HurryWelcome(peer);
        }
    }
    host->peerCount = std::min(places, taken + SparePlaces);
    enet_host_flush(host.get());
}

void EnetService::GiveUpLaggards() {
    std::size_t together = 0;
    for (const EnetQueue& queue : queues)
        together += queue.Size();
    const std::size_t most = together > MostWaiting ? largestBacklog / 8 : largestBacklog;
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) {
        const bool isServed =
            peer.state == ENET_PEER_STATE_CONNECTED || peer.state == ENET_PEER_STATE_DISCONNECT_LATER;
        EnetQueue& queue = queues[peer.incomingPeerID];
        if (!isServed || (queue.Size() + BacklogOf(peer) <= most && !IsIgnoredBy(peer, longestSilence)))
            continue;
        ++report.lost;
        queue.Clear();
        enet_peer_disconnect_now(&peer, NumberOf(Ending::Lost));
        rooms.Disconnect(ConnectionOf(peer), Ending::Lost);
    }
}

int EnetService::Port() const {
    return host->address.port;
}

void EnetService::Send(std::span<const int> connections, Delivery delivery, std::string_view message) {
    if (connections.empty())
        return;
    // One packet for all: ENet counts who still needs it.
    ENetPacket* packet = MakePacket(delivery, message);
    for (const int connection : connections) {
        ENetPeer& peer = host->peers[connection - 1];
        if (peer.state != ENET_PEER_STATE_CONNECTED)
            continue;
        if (delivery == Delivery::Reliable)
            queues[peer.incomingPeerID].Add(packet, peer);
        else if (enet_peer_send(&peer, static_cast<enet_uint8>(delivery), packet) != 0)
            continue;
        ++report.sent;
    }
    if (packet->referenceCount == 0)
        enet_packet_destroy(packet);
}

void EnetService::Drop(int connection, Ending why) {
    queues[static_cast<std::size_t>(connection - 1)].EndWith(NumberOf(why));
}
