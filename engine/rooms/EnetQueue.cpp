/*
 * Holds reliable packets for one client and feeds them to ENet in order, as its backlog shrinks. A
 * goodbye waits until the last packet has been passed on.
 */
#include "engine/rooms/EnetQueue.h"

#include <enet/enet.h>

#include <utility>

#include "engine/rooms/EnetPackets.h"

namespace {

/// In bytes, at each round: 2 MB a second.
constexpr std::size_t MostPassed = 32 * 1024;
/// What a packet takes beside its data.
constexpr std::size_t Bookkeeping = sizeof(ENetPacket) + sizeof(ENetPacket*);

void LetGo(ENetPacket* packet) {
    if (--packet->referenceCount == 0)
        enet_packet_destroy(packet);
}

}  // namespace

void EnetQueue::Add(ENetPacket* packet, ENetPeer& peer) {
    // The queue's own share keeps the packet alive until `LetGo`, whatever other holders do.
    ++packet->referenceCount;
    packets.push_back(packet);
    size += packet->dataLength + Bookkeeping;
    // Behind others it must wait its turn for a later `Pass`.
    if (packets.size() == 1)
        Pass(peer);
}

void EnetQueue::Pass(ENetPeer& peer) {
    if (packets.empty() && !goodbye)
        return;
    // Counting starts with what ENet still holds; the last packet may overshoot the limit, so even
    // a huge one gets through.
    for (std::size_t passed = BacklogOf(peer); !packets.empty() && passed < MostPassed; packets.pop_front()) {
        ENetPacket* packet = packets.front();
        enet_peer_send(&peer, static_cast<enet_uint8>(Delivery::Reliable), packet);
        passed += packet->dataLength + sizeof(ENetOutgoingCommand);
        size -= packet->dataLength + Bookkeeping;
        LetGo(packet);
    }
    if (packets.empty() && goodbye)
        enet_peer_disconnect_later(&peer, *std::exchange(goodbye, {}));
}

void EnetQueue::Clear() {
    for (ENetPacket* packet : std::exchange(packets, {}))
        LetGo(packet);
    size = 0;
    goodbye.reset();
}
