#pragma once

#include <array>
#include <cstddef>
#include <string_view>
#include <unordered_map>

#include "engine/rooms/Allowance.h"

struct _ENetHost;
struct _ENetPeer;

/// Stands before a service's ENet, which believes what a datagram says of itself, and looks through all that waits
/// for each one that comes. What is passed over here counts as lost on the way, so whoever is honest sends it again.
class EnetGate {
public:
    /// The address that each client comes from may send so many datagrams a second.
    explicit EnetGate(double datagramsPerAddress);

    /// Whether ENet may have the datagram that the host has just received.
    bool LetsIn(_ENetHost& host);

    /// So many peers have asked to connect, but have not answered yet; the service counts them again and again.
    int connecting = 0;

private:
    bool MayConnect(_ENetHost& host, std::string_view request);
    unsigned TicketFor(const _ENetHost& host, long period) const;
    bool MaySend(const _ENetHost& host, double datagrams);

    const double datagramsPerAddress;
    std::array<unsigned char, 16> key;
    std::unordered_map<unsigned, Allowance> addresses;
};
