#pragma once

#include <chrono>
#include <vector>

#include "engine/rooms/EnetGate.h"
#include "engine/rooms/EnetPackets.h"
#include "engine/rooms/EnetQueue.h"
#include "engine/rooms/RoomHost.h"

struct EnetServiceSettings {
    /// 0 for any that is free.
    int port = 5055;
    int mostClients = 4'000;
    /// So that nobody takes up all the places from one place.
    int mostClientsPerAddress = 64;
    SendingLimits limits;
    /// From each client that an address may have. A client that gets as much as its line takes acknowledges a third.
    double datagramsPerSecond = 125;
    /// In milliseconds; see `SetUp`.
    int longestSilence = LongestSilence;
    /// A client for which more bytes than these wait counts as lost: it takes less than its room sends.
    std::size_t largestBacklog = 48 * 1024 * 1024;
};

/// What a service has done since it was last asked.
struct ServiceReport {
    long received = 0;
    long sent = 0;
    /// Clients that went without a goodbye.
    int lost = 0;
};

/// A room service on the network.
class EnetService : private Carrier {
public:
    /// Throws when the port is taken.
    explicit EnetService(const EnetServiceSettings& settings);
    /// Tells all clients that it ends.
    ~EnetService() override;

    /// Waits for the next round, at most so many milliseconds, and handles the messages that have come. Call
    /// it again and again: rounds are 15 ms apart, and answers leave with each.
    void Serve(int longestWait = 100);

    int Port() const;
    RoomHost& Host() { return rooms; }
    ServiceReport TakeReport() { return std::exchange(report, {}); }

private:
    void Send(std::span<const int> connections, Delivery delivery, std::string_view message) override;
    void Drop(int connection, Ending why) override;

    /// Lets all leave that has gathered, and what seems lost leave again.
    void MakeRound();
    /// Those who don't take what is sent to them.
    void GiveUpLaggards();

    const int longestSilence;
    const std::size_t largestBacklog;
    EnetHost host;
    const std::size_t places;
    EnetGate gate;
    /// By the places of their peers.
    std::vector<EnetQueue> queues;
    RoomHost rooms;
    ServiceReport report;
    std::chrono::steady_clock::time_point last = std::chrono::steady_clock::now();
    std::chrono::steady_clock::time_point lastRound = last, lastWeighing = last;
    bool hasMoreToRead = false;
};
