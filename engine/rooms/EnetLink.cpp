/*
 * Runs a client's connection on its own thread, which trades strings with the game through two
 * queues under one mutex. `Run` opens a host and connects, then `Talk` loops over resends, new
 * messages and events until either side ends it. `isClosing` asks the thread to stop; `ended` is
 * its last word, after which `Send` drops what it is given.
 */
#include "engine/rooms/EnetLink.h"

#include <enet/enet.h>

#include "engine/rooms/EnetPackets.h"

namespace {

/// How long the thread listens before it looks for new messages to send, in milliseconds.
constexpr unsigned Wait = 1;
constexpr unsigned GoodbyeWait = 200;

}  // namespace

// The thread is declared last, so the members it uses exist before `Run` starts.
EnetLink::EnetLink(std::string address, int port)
    : address(std::move(address)), port(port), thread([this] { Run(); }) {}

EnetLink::~EnetLink() {
    // Must come before the join, which would otherwise wait for as long as the connection lives.
    isClosing = true;
    thread.join();
}

void EnetLink::Send(Delivery delivery, std::string_view message) {
    const std::lock_guard lock(mutex);
    if (!ended)
        sent.push_back({delivery, std::string(message)});
}

bool EnetLink::Receive(std::string& message) {
    const std::lock_guard lock(mutex);
    if (arrived.empty())
        return false;
    message = std::move(arrived.front());
    arrived.pop_front();
    return true;
}

std::optional<Ending> EnetLink::Ended() const {
    const std::lock_guard lock(mutex);
    // The ending is held back until `arrived` is empty, so messages that came before it can still
    // be read.
    return arrived.empty() ? ended : std::nullopt;
}

bool EnetLink::HangUp() {
    isClosing = true;
    const std::lock_guard lock(mutex);
    return ended.has_value();
}

void EnetLink::Run() {
    Ending why = Ending::Lost;
    ENetAddress service{.host = 0, .port = static_cast<enet_uint16>(port)};
    const EnetHost host = OpenHost(nullptr, 1);
    if (host && enet_address_set_host(&service, address.c_str()) == 0)
        if (ENetPeer* peer = Connect(*host, service))
            why = Talk(*host, *peer);
    const std::lock_guard lock(mutex);
    ended = why;
}

Ending EnetLink::Talk(_ENetHost& host, _ENetPeer& peer) {
    const enet_uint32 start = enet_time_get();
    bool isConnected = false;
    while (!isClosing) {
        HurryResends(peer);
        if (isConnected) {
            SendNew(peer);
            ForgetLostPieces(peer);
        } else if (enet_time_get() - start > static_cast<enet_uint32>(LongestSilence)) {
            return Ending::Lost;
        }
        ENetEvent event;
        // Only the first call waits; the rest drain what is already there.
        for (unsigned wait = Wait; enet_host_service(&host, &event, wait) > 0; wait = 0) {
            if (event.type == ENET_EVENT_TYPE_CONNECT) {
                SetUp(&peer, LongestSilence);
                isConnected = true;
            } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
                return EndingOf(event.data);
            } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
                const std::lock_guard lock(mutex);
                arrived.emplace_back(reinterpret_cast<const char*>(event.packet->data),
                                     event.packet->dataLength);
                enet_packet_destroy(event.packet);
            }
        }
    }
    // Takes along what was queued since the last pass; the disconnect then lets queued packets go
    // first.
    SendNew(peer);
    enet_peer_disconnect_later(&peer, NumberOf(Ending::Left));
    const enet_uint32 goodbye = enet_time_get();
    ENetEvent event;
    while (enet_time_get() - goodbye < GoodbyeWait && enet_host_service(&host, &event, Wait) >= 0 &&
           event.type != ENET_EVENT_TYPE_DISCONNECT)
        if (event.type == ENET_EVENT_TYPE_RECEIVE)
            enet_packet_destroy(event.packet);
    return Ending::Left;
}

void EnetLink::SendNew(_ENetPeer& peer) {
    std::deque<Outgoing> batch;
    {
        // Swapping keeps the lock short: `Send` needn't wait while ENet works through the batch.
        const std::lock_guard lock(mutex);
        batch.swap(sent);
    }
    for (const Outgoing& outgoing : batch) {
        ENetPacket* packet = MakePacket(outgoing.delivery, outgoing.message);
        // ENet owns the packet only if the send succeeds.
        if (enet_peer_send(&peer, static_cast<enet_uint8>(outgoing.delivery), packet) < 0)
            enet_packet_destroy(packet);
    }
}
