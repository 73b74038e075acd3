#include "engine/rooms/EnetPackets.h"

#include <enet/enet.h>

#include <algorithm>

EnetHost OpenHost(const _ENetAddress* address, int mostPeers) {
    enet_initialize();
    return {enet_host_create(address, static_cast<std::size_t>(mostPeers), ChannelCount, 0, 0),
            enet_host_destroy};
}

_ENetPacket* MakePacket(Delivery delivery, std::string_view message) {
    const bool isReliable = delivery == Delivery::Reliable;
    return enet_packet_create(message.data(), message.size(),
                              isReliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT);
}

void SetUp(_ENetPeer* peer, int longestSilence) {
    const auto silence = static_cast<unsigned>(longestSilence);
    enet_peer_timeout(peer, 0, silence, silence);
    // States are already as few as they can be: none are held back when the network slows down.
    enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                 ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
}

void HurryResends(_ENetPeer& peer) {
    // In milliseconds. What is lost so often meets a line that is full or dead, and more would only harm it.
    constexpr enet_uint32 Slack = 15, Patient = 250, HurriedAttempts = 5;
    const enet_uint32 trip = peer.roundTripTime + std::max(Slack, 2 * peer.roundTripTimeVariance);
    ENetList* const sent = &peer.sentReliableCommands;
    for (ENetListIterator at = enet_list_begin(sent); at != enet_list_end(sent); at = enet_list_next(at)) {
        ENetOutgoingCommand& command = *reinterpret_cast<ENetOutgoingCommand*>(at);
        command.roundTripTimeout = command.sendAttempts <= HurriedAttempts ? trip : trip + Patient;
    }
    peer.nextTimeout = peer.host->serviceTime;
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
    const auto why = static_cast<Ending>(number - 1);
    return number == 0 || NameOf(why).empty() ? Ending::Lost : why;
}
