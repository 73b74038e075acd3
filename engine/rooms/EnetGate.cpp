#include "engine/rooms/EnetGate.h"

#include <enet/enet.h>
#include <sodium.h>

#include <algorithm>
#include <cstring>

#include "engine/rooms/EnetPackets.h"

namespace {

/// An honest ENet puts no more commands into a datagram, and no fewer bytes into each piece of a packet but the last.
constexpr int MostCommands = ENET_PROTOCOL_MAXIMUM_PACKET_COMMANDS;
constexpr enet_uint32 SmallestPiece = 512;
/// What comes before its turn waits in ENet's lists. A line full of packets is a tenth of it.
constexpr enet_uint16 MostAhead = 1024;
constexpr std::size_t MostIncomplete = 64;

/// In seconds.
constexpr double DatagramRush = 0.25;
/// In datagrams: ENet looks through all peers.
constexpr double ConnectingCost = 100;
/// Of a host's places, each second. A forged address takes one up for 1.4 s.
constexpr double ShareWithoutTicket = 1 / 8.0;
constexpr std::size_t MostAddresses = 10'000;
/// A ticket holds for one to two of these, in milliseconds.
constexpr enet_uint32 TicketPeriod = 10'000;

double Now(const ENetHost& host) {
    return host.serviceTime / 1000.0;
}

/// How far a number is ahead of the last one that was handed on. Old ones, which are only acknowledged again,
/// count as 0.
enet_uint16 Ahead(enet_uint16 number, enet_uint16 last) {
    const auto ahead = static_cast<enet_uint16>(number - last);
    return ahead < 0x8000 ? ahead : 0;
}

/// Whether ENet can have it without remembering more than honest clients make it. What else may be wrong with it, ENet
/// finds itself.
bool IsSound(const ENetProtocol& command, const ENetPeer& peer) {
    if (command.header.channelID >= peer.channelCount)
        return true;
    ENetChannel& channel = peer.channels[command.header.channelID];
    const enet_uint16 last = channel.incomingReliableSequenceNumber;
    const enet_uint16 number = ENET_NET_TO_HOST_16(command.header.reliableSequenceNumber);
    const auto hasFewPieces = [&] {
        return ENET_NET_TO_HOST_32(command.sendFragment.fragmentCount) <=
               1 + ENET_NET_TO_HOST_32(command.sendFragment.totalLength) / SmallestPiece;
    };
    switch (command.header.command & ENET_PROTOCOL_COMMAND_MASK) {
        case ENET_PROTOCOL_COMMAND_SEND_RELIABLE:
            return Ahead(number, last) <= MostAhead;
        case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
            return Ahead(ENET_NET_TO_HOST_16(command.sendFragment.startSequenceNumber), last) <= MostAhead &&
                   hasFewPieces();
        case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT:
            return enet_list_size(&channel.incomingUnreliableCommands) < MostIncomplete && hasFewPieces();
        case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE:
        case ENET_PROTOCOL_COMMAND_SEND_UNSEQUENCED:
            return enet_list_size(&channel.incomingUnreliableCommands) < MostIncomplete;
        default:
            return true;
    }
}

std::size_t DataOf(const ENetProtocol& command) {
    switch (command.header.command & ENET_PROTOCOL_COMMAND_MASK) {
        case ENET_PROTOCOL_COMMAND_SEND_RELIABLE:
            return ENET_NET_TO_HOST_16(command.sendReliable.dataLength);
        case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
        case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT:
            return ENET_NET_TO_HOST_16(command.sendFragment.dataLength);
        case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE:
            return ENET_NET_TO_HOST_16(command.sendUnreliable.dataLength);
        case ENET_PROTOCOL_COMMAND_SEND_UNSEQUENCED:
            return ENET_NET_TO_HOST_16(command.sendUnsequenced.dataLength);
        default:
            return 0;
    }
}

/// Takes the next command off the front, without its data. False when it isn't whole.
bool TakeCommand(std::string_view& left, ENetProtocol& command) {
    // ENet's table of sizes ends with the last command that it knows.
    const int kind = left.empty() ? 0 : left[0] & ENET_PROTOCOL_COMMAND_MASK;
    const std::size_t size = kind < ENET_PROTOCOL_COMMAND_COUNT
                                 ? enet_protocol_command_size(static_cast<enet_uint8>(kind))
                                 : 0;
    if (size == 0 || size > left.size())
        return false;
    std::memcpy(&command, left.data(), size);
    left.remove_prefix(size);
    return true;
}

bool AreSound(std::string_view commands, const ENetPeer& peer) {
    ENetProtocol command;
    for (int count = 0; !commands.empty(); ++count) {
        if (count == MostCommands || !TakeCommand(commands, command) || DataOf(command) > commands.size() ||
            !IsSound(command, peer))
            return false;
        commands.remove_prefix(DataOf(command));
    }
    return true;
}

}  // namespace

EnetGate::EnetGate(std::size_t places, double datagramsPerAddress)
    : strangers(static_cast<double>(places) * ShareWithoutTicket, 1, 0), datagramsPerAddress(datagramsPerAddress) {
    static_assert(crypto_shorthash_KEYBYTES == sizeof(key));
    randombytes_buf(key.data(), key.size());
}

bool EnetGate::LetsIn(ENetHost& host) {
    std::string_view left(reinterpret_cast<const char*>(host.receivedData), host.receivedDataLength);
    if (left.size() < 2)
        return false;
    const int head = static_cast<unsigned char>(left[0]) << 8 | static_cast<unsigned char>(left[1]);
    left.remove_prefix(std::min<std::size_t>(left.size(), head & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME ? 4 : 2));
    const std::size_t id = head & ENET_PROTOCOL_MAXIMUM_PEER_ID;
    if (id == ENET_PROTOCOL_MAXIMUM_PEER_ID)
        return MayConnect(host, left);
    if (id >= host.peerCount)
        return false;
    const ENetPeer& peer = host.peers[id];
    return peer.state != ENET_PEER_STATE_DISCONNECTED && peer.address.host == host.receivedAddress.host &&
           peer.address.port == host.receivedAddress.port && MaySend(host, 1) && AreSound(left, peer);
}

bool EnetGate::MayConnect(ENetHost& host, std::string_view request) {
    ENetProtocol command;
    if (!TakeCommand(request, command) || !request.empty() ||
        (command.header.command & ENET_PROTOCOL_COMMAND_MASK) != ENET_PROTOCOL_COMMAND_CONNECT)
        return false;
    if (strangers.Spend(1, Now(host)))
        return true;
    const long period = host.serviceTime / TicketPeriod;
    const enet_uint32 ticket = command.connect.data;
    if (ticket == TicketFor(host, period) || ticket == TicketFor(host, period - 1))
        return MaySend(host, ConnectingCost);
    SendTicket(host, command.connect.connectID, TicketFor(host, period));
    return false;
}

unsigned EnetGate::TicketFor(const ENetHost& host, long period) const {
    const std::array<long, 3> holder{host.receivedAddress.host, host.receivedAddress.port, period};
    std::array<unsigned char, crypto_shorthash_BYTES> hash;
    crypto_shorthash(hash.data(), reinterpret_cast<const unsigned char*>(holder.data()), sizeof(holder), key.data());
    unsigned ticket = 0;
    std::memcpy(&ticket, hash.data(), sizeof(ticket));
    return ticket;
}

bool EnetGate::MaySend(const ENetHost& host, double datagrams) {
    const double now = Now(host);
    if (addresses.size() > MostAddresses)
        addresses.clear();
    return addresses.try_emplace(host.receivedAddress.host, datagramsPerAddress, DatagramRush, now)
        .first->second.Spend(datagrams, now);
}
