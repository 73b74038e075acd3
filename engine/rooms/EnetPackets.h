#pragma once

#include <memory>
#include <string_view>

#include "engine/rooms/Messages.h"

struct _ENetAddress;
struct _ENetHost;
struct _ENetPacket;
struct _ENetPeer;

// What the two ends of an ENet connection must agree on.

/// One for each `Delivery`.
constexpr int ChannelCount = 3;
/// So long nothing is heard before the other side counts as lost.
constexpr int LongestSilence = 8'000;

using EnetHost = std::unique_ptr<_ENetHost, void (*)(_ENetHost*)>;
/// Without an address it can only connect to others. None when the port is taken.
EnetHost OpenHost(const _ENetAddress* address, int mostPeers);
/// From a client to a service. Returns at once; the event says when it stands.
_ENetPeer* Connect(_ENetHost& host, const _ENetAddress& service);
/// What a service that many want to connect to answers at first. Only who really is at the address that it names gets
/// the ticket; `Connect` then asks again with it.
void SendTicket(_ENetHost& service, unsigned connectId, unsigned ticket);
/// For one or more peers; ENet frees it once it is sent.
_ENetPacket* MakePacket(Delivery delivery, std::string_view message);
/// Settings for a new connection. The silence is in milliseconds.
void SetUp(_ENetPeer* peer, int longestSilence);
/// To be called every few milliseconds. ENet waits twice as long each time that a packet is lost again, and
/// all behind it wait too: with thousands of packets some always are. This keeps the waits at one round trip.
void HurryResends(_ENetPeer& peer);
/// The same for a client that has asked to connect. Until something else has come from it, its address may be forged,
/// and gets no more than two answers.
void HurryWelcome(_ENetPeer& peer);
/// Something has not been acknowledged for so many milliseconds, though it was sent again and again. ENet minds only
/// whoever acknowledges nothing at all.
bool IsIgnoredBy(_ENetPeer& peer, int milliseconds);
/// To be called now and then. ENet goes on counting what it has heard of packets that came only in part, and in the
/// end would take nothing more from whoever sends large states.
void ForgetLostPieces(_ENetPeer& peer);
/// The memory of what waits to be sent to it, in bytes.
std::size_t BacklogOf(_ENetPeer& peer);

// ENet tells a number when a connection ends; 0 when nobody has said goodbye.

unsigned NumberOf(Ending why);
Ending EndingOf(unsigned number);
