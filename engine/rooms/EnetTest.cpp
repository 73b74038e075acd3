/*
 * Runs clients and a service in one process over the loopback address and checks what peers hear
 * when another one falls silent, takes too little, sends forged datagrams, or when the service
 * itself ends. Three of the tests get their silent third player from AddMute, whose ENet host is
 * serviced only until the room counts three. Time is real here, so the tests poll with a bound
 * instead of expecting a result at once.
 */
#include <enet/enet.h>
#include <unistd.h>

#include <fstream>

#include "engine/rooms/testing/Peers.h"

using testing::Contains;

// What only a real network shows: threads, silence, and services that are not there.

namespace {

/// A client that gets into the room as its third player, and whose cable is then pulled.
EnetHost AddMute(EnetWorld& world, const Peer& witness) {
    EnetHost mute = OpenHost(nullptr, 1);
    ENetAddress address{.port = static_cast<enet_uint16>(world.service.Port())};
    enet_address_set_host(&address, "127.0.0.1");
    ENetPeer* const line = enet_host_connect(mute.get(), &address, ChannelCount, 0);
    // The mute host is serviced in this condition and nowhere else. Once the witness counts three
    // players it neither reads nor acknowledges again. Two players must be in the room beforehand,
    // or the count never fits.
    EXPECT_TRUE(world.Await([&] {
        if (witness.client.Room().Players().size() == 3)
            return true;
        ENetEvent event;
        if (enet_host_service(mute.get(), &event, 0) <= 0)
            return false;
        // The connect event is the cue to speak. Both requests go over channel 0, because the
        // hello has to arrive before the wish to join.
        if (event.type == ENET_EVENT_TYPE_RECEIVE)
            enet_packet_destroy(event.packet);
        else
            for (const Request& request :
                 {Request(Hello{.game = "test"}), Request(JoinRoom{{"Mute"}, "room"})})
                enet_peer_send(line, 0, MakePacket(Delivery::Reliable, Pack(request)));
        return false;
    }));
    // The caller has to keep the host, for its end would close the socket.
    return mute;
}

TEST(EnetTest, NoticesSilenceButNotLongFrames) {
    EnetWorld world({.longestSilence = 1'000});
    Peer& ada = world.AddInRoom("Ada");
    Peer& bo = world.AddInRoom("Bo");

    const EnetHost mute = AddMute(world, ada);

    // Bo's frame takes as long as it takes to miss the other one.
    const auto isMuteGone = [&] { return ada.client.Room().Players().size() == 2; };
    // At most 400 times ten waits of up to 1 ms, about four seconds for a silence of one. Bo is
    // not updated meanwhile, Ada is.
    for (int tries = 0; tries < 400 && !isMuteGone(); ++tries) {
        for (int i = 0; i < 10; ++i)
            world.service.Serve(1);
        ada.client.Update(0.01);
    }
    EXPECT_TRUE(isMuteGone());
    EXPECT_THAT(ada.news, Contains("Mute went: Lost"));
    // Bo is player 2. The call shows that its line still delivers after the pause, not just that
    // it is still listed.
    ada.client.CallPlayer(2, 200, "Hello", {});
    ASSERT_TRUE(world.Await([&] { return bo.calls.size() == 1; }));
    EXPECT_TRUE(bo.client.IsInRoom());
}

TEST(EnetTest, GivesUpAClientForWhichTooMuchWaits) {
    // Ten minutes of allowed silence rule that reason out. Four calls of 100'000 characters make
    // twice the backlog of 200'000 bytes.
    EnetWorld world({.longestSilence = 600'000, .largestBacklog = 200'000});
    Peer& ada = world.AddInRoom("Ada");
    world.AddInRoom("Bo");
    const EnetHost mute = AddMute(world, ada);
    for (int call = 0; call < 4; ++call)
        ada.client.CallPlayer(3, 200, "Take", {std::string(100'000, 'x')});
    EXPECT_TRUE(world.Await([&] { return ada.client.Room().Players().size() == 2; }));
    EXPECT_THAT(ada.news, Contains("Mute went: Lost"));
}

TEST(EnetTest, ForgedFragmentsTakeNoMemory) {
    EnetWorld world;
    Peer& ada = world.AddInRoom("Ada");
    world.AddInRoom("Bo");
    const EnetHost mute = AddMute(world, ada);
    const ENetPeer& line = mute->peers[0];
    // Each announces a million pieces of a packet of two bytes, for which ENet makes a list of 128 kB.
    struct {
        // Packed, since the fields have to lie as ENet reads them from the wire: header, sent
        // time, command, one byte of data.
        enet_uint16 head, time = 0;
        ENetProtocolSendFragment fragment{};
        char data = 0;
    } __attribute__((packed)) forged;
    // Carries the peer and session numbers of the mute's own connection, without which ENet would
    // discard the datagram before it looks at the fragment.
    forged.head = ENET_HOST_TO_NET_16(static_cast<enet_uint16>(
        line.outgoingPeerID | ENET_PROTOCOL_HEADER_FLAG_SENT_TIME |
        line.outgoingSessionID << ENET_PROTOCOL_HEADER_SESSION_SHIFT));
    constexpr int Acknowledged = ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE;
    forged.fragment.header.command = ENET_PROTOCOL_COMMAND_SEND_FRAGMENT | Acknowledged;
    forged.fragment.dataLength = ENET_HOST_TO_NET_16(1);
    forged.fragment.fragmentCount = ENET_HOST_TO_NET_32(1024 * 1024);
    forged.fragment.totalLength = ENET_HOST_TO_NET_32(2);
    const auto memory = [] {
        long pages = 0, resident = 0;
        // The second number is the resident pages of the whole process, clients included. If each
        // of the 1'000 announcements got its list, that would be about 131 MB, far above the 30 MB
        // allowed below.
        std::ifstream("/proc/self/statm") >> pages >> resident;
        return resident * sysconf(_SC_PAGESIZE);
    };
    const long before = memory();
    for (int packet = 0; packet < 1'000; ++packet) {
        // A new sequence number each time, 10 to 1'009, so that every datagram starts a packet of
        // its own instead of adding to the last.
        forged.fragment.startSequenceNumber = ENET_HOST_TO_NET_16(static_cast<enet_uint16>(10 + packet));
        const ENetBuffer buffer{&forged, sizeof(forged)};
        enet_socket_send(mute->socket, &line.address, &buffer, 1);
        // Lets the service read now and then, before the socket's buffer overflows and datagrams
        // are lost unseen.
        if (packet % 100 == 0)
            world.Run(0.02);
    }
    world.Run(0.1);
    EXPECT_LT(memory() - before, 30'000'000);
    EXPECT_TRUE(ada.client.IsInRoom());
}

TEST(EnetTest, NewcomersGetInThroughAFloodOfForgedRequests) {
    EnetWorld world({.mostClients = 40});
    // From hosts that will not be asked what they hear.
    std::vector<EnetHost> hosts;
    ENetAddress address{.port = static_cast<enet_uint16>(world.service.Port())};
    enet_address_set_host(&address, "127.0.0.1");
    for (int host = 0; host < 60; ++host) {
        hosts.push_back(OpenHost(nullptr, 1));
        enet_host_connect(hosts.back().get(), &address, ChannelCount, 0);
        // Sends the request without reading the answer, so no handshake completes. With 60 hosts
        // for 40 places, requests alone could take up every place.
        enet_host_flush(hosts.back().get());
    }
    world.Run(0.05);
    const Peer& ada = world.Add("Ada");
    world.Run(0.9);
    EXPECT_TRUE(ada.client.IsConnected());
}

TEST(EnetTest, ClientsHearOfTheServicesEnd) {
    // Declared outside the block, so that the client outlives the world and can still read the
    // goodbye that the service sends as it is destroyed.
    Peer peer("Ada");
    {
        EnetWorld world;
        peer.client.Connect(world.NewLink(), "test");
        ASSERT_TRUE(world.Await([&] {
            peer.client.Update(World::FrameTime);
            return peer.client.IsConnected();
        }));
    }
    for (int tries = 0; tries < 1'000 && peer.client.IsConnected(); ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        peer.client.Update(0.001);
    }
    EXPECT_THAT(peer.news, testing::ElementsAre("connected", "disconnected: ServiceEnded"));
}

TEST(EnetTest, TakenPortsAndUnknownServicesAreReported) {
    const EnetWorld world;
    EXPECT_THROW(EnetService({.port = world.service.Port()}), std::system_error);

    Peer peer("Ada");
    peer.client.Connect(std::make_unique<EnetLink>("no such place", 5055), "test");
    // Up to five seconds, as looking up the name may take a while. One piece of news must come of
    // it, with no "connected" before.
    for (int tries = 0; tries < 5'000 && peer.news.empty(); ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        peer.client.Update(0.001);
    }
    EXPECT_THAT(peer.news, testing::ElementsAre("disconnected: Lost"));
}

}  // namespace
