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
    /// For a host with so many places. Each address may send so many datagrams a second.
    EnetGate(std::size_t places, double datagramsPerAddress);

    /// Whether ENet may have the datagram that the host has just received.
    bool LetsIn(_ENetHost& host);

private:
    bool MayConnect(_ENetHost& host, std::string_view request);
    unsigned TicketFor(const _ENetHost& host, long period) const;
    bool MaySend(const _ENetHost& host, double datagrams);

    /// What is left for clients who come without a ticket.
    Allowance strangers;
    const double datagramsPerAddress;
    std::array<unsigned char, 16> key;
    std::unordered_map<unsigned, Allowance> addresses;
};
