/*
 * Holds the ENet handling that client and service share, and overrides ENet's resend timing. A
 * service can answer a connect request with a bare ticket datagram; the client's intercept hook
 * writes its number into the waiting request and makes that due again. The hurry functions rewrite
 * the timeouts of reliable commands that are sent but not acknowledged, then set `nextTimeout` to
 * the present so that ENet checks them when next serviced. They have to be called repeatedly,
 * since ENet lengthens a timeout whenever it resends.
 */
#include "engine/rooms/EnetPackets.h"

#include <enet/enet.h>

#include <algorithm>
#include <cstring>
#include <span>

namespace {

// Travels as raw memory, so it is packed: 2 + 4 + 4 = 10 bytes. The two numbers are handed back as
// they came, so their byte order doesn't matter.
struct Ticket {
    /// Of a peer that no client has, so that others pass it over.
    enet_uint16 mark = ENET_HOST_TO_NET_16(ENET_PROTOCOL_MAXIMUM_PEER_ID - 1);
    /// Of the request, which nobody else has seen.
    enet_uint32 connectId = 0;
    enet_uint32 number = 0;
} __attribute__((packed));

/// In milliseconds: ENet's own guess would have a lost request wait half a second.
constexpr enet_uint32 FirstRoundTrip = 200;

/// In milliseconds. What is lost so often meets a line that is full or dead, and more would only harm it.
constexpr enet_uint32 Patient = 250, HurriedAttempts = 5;

// With a round trip of 40 ms and a variance of 5 this is 55, as the slack outweighs 10; with a
// variance of 20 it is 80.
enet_uint32 TripTo(const ENetPeer& peer) {
    constexpr enet_uint32 Slack = 15;
    return peer.roundTripTime + std::max(Slack, 2 * peer.roundTripTimeVariance);
}

// Returning 1 keeps the datagram from ENet, 0 lets ENet read it as usual.
int AskAgainWithTicket(ENetHost* host, ENetEvent*) {
    Ticket ticket;
    if (host->receivedDataLength != sizeof(ticket) ||
        std::memcmp(host->receivedData, &ticket.mark, sizeof(ticket.mark)) != 0)
        return 0;
    std::memcpy(&ticket, host->receivedData, sizeof(ticket));
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) {
        if (peer.state != ENET_PEER_STATE_CONNECTING || peer.connectID != ticket.connectId ||
            enet_list_empty(&peer.sentReliableCommands))
            continue;
        // A connecting peer has sent nothing reliable but its request, so that is at the front.
        // The cast works because the list node is a command's first member.
        auto& request = *reinterpret_cast<ENetOutgoingCommand*>(enet_list_front(&peer.sentReliableCommands));
        request.command.connect.data = ticket.number;
        // It counts as lost, and goes out again at once.
        request.roundTripTimeout = 0;
        peer.nextTimeout = host->serviceTime;
    }
    return 1;
}

}  // namespace

EnetHost OpenHost(const _ENetAddress* address, int mostPeers) {
    enet_initialize();
    return {enet_host_create(address, static_cast<std::size_t>(mostPeers), ChannelCount, 0, 0),
            enet_host_destroy};
}

_ENetPeer* Connect(_ENetHost& host, const _ENetAddress& service) {
    host.intercept = AskAgainWithTicket;
    ENetPeer* peer = enet_host_connect(&host, &service, ChannelCount, 0);
    // A new peer has no variance yet, so `HurryResends` repeats the request after 200 + 15 = 215
    // ms.
    if (peer)
        peer->roundTripTime = FirstRoundTrip;
    return peer;
}

void SendTicket(_ENetHost& service, unsigned connectId, unsigned ticket) {
    Ticket answer{.connectId = connectId, .number = ticket};
    const ENetBuffer buffer{.data = &answer, .dataLength = sizeof(answer)};
    // Goes straight through the socket, so whoever asked takes up no peer.
    enet_socket_send(service.socket, &service.receivedAddress, &buffer, 1);
}

_ENetPacket* MakePacket(Delivery delivery, std::string_view message) {
    const bool isReliable = delivery == Delivery::Reliable;
    // ENet copies the bytes, so the view may end afterwards. The second flag has large unreliable
    // messages cut into unreliable pieces, where ENet would otherwise send them reliably.
    return enet_packet_create(message.data(), message.size(),
                              isReliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT);
}

void SetUp(_ENetPeer* peer, int longestSilence) {
    const auto silence = static_cast<unsigned>(longestSilence);
    // With minimum and maximum equal, the silence alone decides; 0 stands for ENet's default limit
    // on attempts.
    enet_peer_timeout(peer, 0, silence, silence);
    // States are already as few as they can be: none are held back when the network slows down.
    enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                 ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
}

void HurryResends(_ENetPeer& peer) {
    const enet_uint32 trip = TripTo(peer);
    ENetList* const sent = &peer.sentReliableCommands;
    for (ENetListIterator at = enet_list_begin(sent); at != enet_list_end(sent); at = enet_list_next(at)) {
        ENetOutgoingCommand& command = *reinterpret_cast<ENetOutgoingCommand*>(at);
        // For a trip of 55 ms, the first five attempts wait 55 each and later ones 305.
        command.roundTripTimeout = command.sendAttempts <= HurriedAttempts ? trip : trip + Patient;
    }
    peer.nextTimeout = peer.host->serviceTime;
}

void HurryWelcome(_ENetPeer& peer) {
    // In milliseconds after the first.
    constexpr enet_uint32 Second = 250, GivenUp = 1'400;
    if (peer.incomingDataTotal > 0) {
        SetUp(&peer, LongestSilence);
        return HurryResends(peer);
    }
    ENetList* const sent = &peer.sentReliableCommands;
    for (ENetListIterator at = enet_list_begin(sent); at != enet_list_end(sent); at = enet_list_next(at)) {
        ENetOutgoingCommand& command = *reinterpret_cast<ENetOutgoingCommand*>(at);
        // The second answer leaves 250 ms after the first, and its wait of 1150 ends at 1400, just
        // when the peer is given up.
        command.roundTripTimeout = command.sendAttempts == 1 ? Second : GivenUp - Second;
    }
    peer.nextTimeout = peer.host->serviceTime;
    enet_peer_timeout(&peer, 0, GivenUp, GivenUp);
}

bool IsIgnoredBy(_ENetPeer& peer, int milliseconds) {
    // For 8000 ms and a trip of 55 this is 5 + 8000 / 305 = 31, so the 32nd attempt counts as
    // ignored.
    const enet_uint32 most = HurriedAttempts + static_cast<enet_uint32>(milliseconds) / (TripTo(peer) + Patient);
    ENetList* const sent = &peer.sentReliableCommands;
    for (ENetListIterator at = enet_list_begin(sent); at != enet_list_end(sent); at = enet_list_next(at))
        if (reinterpret_cast<ENetOutgoingCommand*>(at)->sendAttempts > most)
            return true;
    return false;
}

void ForgetLostPieces(_ENetPeer& peer) {
    const auto hasNothing = [](ENetChannel& channel) {
        return enet_list_empty(&channel.incomingReliableCommands) &&
               enet_list_empty(&channel.incomingUnreliableCommands);
    };
    // While a packet is still held in one of these lists the count is partly real, so it is
    // cleared only when all are empty.
    if (peer.totalWaitingData > 0 && enet_list_empty(&peer.dispatchedCommands) &&
        std::ranges::all_of(std::span(peer.channels, peer.channelCount), hasNothing))
        peer.totalWaitingData = 0;
}

std::size_t BacklogOf(_ENetPeer& peer) {
    std::size_t bytes = 0;
    ENetList* const waiting = &peer.outgoingCommands;
    for (ENetListIterator at = enet_list_begin(waiting); at != enet_list_end(waiting);
         at = enet_list_next(at))
        bytes += sizeof(ENetOutgoingCommand) + reinterpret_cast<ENetOutgoingCommand*>(at)->fragmentLength;
    return bytes;
}

unsigned NumberOf(Ending why) {
    return static_cast<unsigned>(why) + 1;
}

Ending EndingOf(unsigned number) {
    // A number without a name comes out as `Lost`, so callers needn't handle unknown endings.
    const auto why = static_cast<Ending>(number - 1);
    return number == 0 || NameOf(why).empty() ? Ending::Lost : why;
}
