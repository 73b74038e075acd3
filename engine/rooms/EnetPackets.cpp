#include "engine/rooms/EnetPackets.h"

#include <enet/enet.h>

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
    // ENet looks at ever longer intervals, each twice the last, so it may notice a silence only when that has
    // lasted twice the given time.
    const auto silence = static_cast<unsigned>(longestSilence / 2);
    enet_peer_timeout(peer, 0, silence, silence);
    // States are already as few as they can be: none are held back when the network slows down.
    enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                 ENET_PEER_PACKET_THROTTLE_ACCELERATION, 0);
}

unsigned NumberOf(Ending why) {
    return static_cast<unsigned>(why) + 1;
}

Ending EndingOf(unsigned number) {
    const auto why = static_cast<Ending>(number - 1);
    return number == 0 || NameOf(why).empty() ? Ending::Lost : why;
}
