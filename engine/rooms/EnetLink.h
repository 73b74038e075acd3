#pragma once

#include <atomic>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/rooms/Link.h"

struct _ENetHost;
struct _ENetPeer;

/// A connection over the network to a room service. A thread of its own keeps it alive however long the
/// game's frames take.
class EnetLink : public Link {
public:
    /// Returns at once; when the service cannot be found or reached, the link ends.
    EnetLink(std::string address, int port);
    /// Says goodbye, which takes a moment.
    ~EnetLink() override;

    void Send(Delivery delivery, std::string_view message) override;
    bool Receive(std::string& message) override;
    std::optional<Ending> Ended() const override;
    bool HangUp() override;

private:
    struct Outgoing {
        Delivery delivery;
        std::string message;
    };

    // Of the thread.
    void Run();
    Ending Talk(_ENetHost& host, _ENetPeer& peer);
    void SendNew(_ENetPeer& peer);

    const std::string address;
    const int port;

    mutable std::mutex mutex;
    std::deque<Outgoing> sent;
    std::deque<std::string> arrived;
    std::optional<Ending> ended;

    std::atomic<bool> isClosing = false;
    std::thread thread;
};
