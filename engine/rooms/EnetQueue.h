#pragma once

#include <cstddef>
#include <deque>
#include <optional>

#include "engine/rooms/Messages.h"

struct _ENetPacket;
struct _ENetPeer;

/// What waits to be sent to one client, complete and in order. ENet looks through everything that it holds for each
/// packet that leaves, so it gets no more than the line may take till the next round.
class EnetQueue {
public:
    EnetQueue() = default;
    EnetQueue(const EnetQueue&) = delete;
    ~EnetQueue() { Clear(); }

    /// Several queues may share a packet. While nothing waits, it goes to ENet at once.
    void Add(_ENetPacket* packet, _ENetPeer& peer);
    /// Says goodbye to the client once all has arrived.
    void EndWith(unsigned number) { goodbye = number; }
    /// Gives ENet what it has room for.
    void Pass(_ENetPeer& peer);
    void Clear();

    /// The memory of all that waits here, in bytes.
    std::size_t Size() const { return size; }

private:
    std::deque<_ENetPacket*> packets;
    std::size_t size = 0;
    std::optional<unsigned> goodbye;
};
