/*
 * Runs a service with its clients in one process and checks who gets into a room, what reaches a
 * player who is not yet let in, and when a player or a whole address is turned away. The fixtures
 * set up a world and connect peers to it; a test then makes client calls and lets the world run
 * for a while, since results show only after messages have travelled. Player numbers are written
 * out as plain figures, so the order in which peers enter must not change. Peers that share an
 * address connect through the service directly.
 */
#include "engine/rooms/testing/Peers.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

// Who is let into a room, and who is taken out again.

namespace {

// Views that calls are addressed to without any object being created for them here.
constexpr int Launcher = 2, Gate = 200;

/// Ada guards the room, in which she has a nest. She lets in whom she knows.
struct GuardedRoom {
    // Ada sends in every frame, so whatever a stranger has not received was held back and not
    // merely unsent. The lambda holds this, so a GuardedRoom has to stay where it was constructed.
    GuardedRoom() {
        world.everyFrame = [this] {
            ada.client.SendState(nest, {1});
            ada.client.SendVoice(0, "hello");
            ada.client.CallOthers(nest, "Grow", {});
        };
    }
    // Gives the connection a moment before it asks for the room, and does not check that the peer
    // got in. The order of entry gives the numbers: Ada is 1, the first to join is 2.
    Peer& Join(const std::string& nick, double seconds = 0.5) {
        Peer& peer = world.Add(nick);
        world.Run(0.1);
        peer.client.JoinRoom("room");
        world.Run(seconds);
        return peer;
    }

    // The order of these members matters: Ada is added to the world, and the nest is created by
    // Ada.
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada", {.isGuarded = true});
    const int nest = ada.Create({.templateName = "Nest"});
};

TEST(StrangersTest, AStrangerHearsAndTellsNothingUntilTheMasterLetsItIn) {
    GuardedRoom room;
    Peer& bo = room.Join("Bo");
    ASSERT_TRUE(bo.client.IsInRoom());
    // Done once as a stranger and once after being let in, so that the same messages are seen to
    // be held back and then to pass.
    const auto act = [&] {
        bo.client.CallMaster(Launcher, "Password", {"sesame"});
        bo.client.CallOthers(Launcher, "Noise", {});
        bo.client.CallOthers(Gate, "Noise", {}, RoomClient::Keep::ForLaterPlayers);
        bo.client.SendVoice(0, "noise");
        bo.client.SetRoomProperties({{"Map", "Mine"}});
        room.ada.client.CallPlayer(2, Launcher, "Answer", {});
        room.world.Run(0.3);
    };
    act();
    EXPECT_THAT(bo.Views(), IsEmpty());
    EXPECT_THAT(bo.states, IsEmpty());
    EXPECT_THAT(bo.news, Not(Contains("voice of 1: hello")));
    // Ada's Grow calls go out all the while, so a count of one shows that only the call addressed
    // to this player came through.
    ASSERT_EQ(bo.calls.size(), 1u);
    EXPECT_EQ(bo.calls[0].method, "Answer");
    EXPECT_THAT(bo.client.Room().Options().properties, IsEmpty());
    ASSERT_EQ(room.ada.calls.size(), 1u);
    EXPECT_EQ(room.ada.calls[0].method, "Password");
    EXPECT_THAT(room.ada.news, Not(Contains("voice of 2: noise")));
    EXPECT_THAT(room.ada.arrivals, ElementsAre(1));

    room.ada.client.LetIn(2);
    act();
    EXPECT_THAT(bo.Views(), ElementsAre(room.nest));
    EXPECT_THAT(bo.states, Not(IsEmpty()));
    EXPECT_THAT(bo.news, Contains("voice of 1: hello"));
    EXPECT_THAT(room.ada.arrivals, ElementsAre(1, 2));
    EXPECT_THAT(room.ada.client.Room().Options().properties, Contains(testing::Key("Map")));
}

// The numbers are Ada 1, Bo 2, Cy 3, Dee 4, Eli 5 and Fay 6. Dee came before Eli but was never let
// in, so when Bo and Cy have gone it is Eli who becomes master, and Dee is removed.
TEST(StrangersTest, TheNextMasterLetsStrangersInAndNoStrangerInheritsTheRoom) {
    GuardedRoom room;
    Peer& bo = room.Join("Bo");
    room.ada.client.LetIn(2);
    Peer& cy = room.Join("Cy");
    room.ada.client.LeaveRoom();
    room.world.Run(0.1);
    bo.client.LetIn(3);
    room.world.Run(0.1);
    Peer& dee = room.Join("Dee");
    Peer& eli = room.Join("Eli");
    bo.client.LetIn(5);
    bo.client.LeaveRoom();
    cy.client.LeaveRoom();
    room.world.Run(0.2);
    EXPECT_THAT(dee.news, Contains("left: Removed"));
    EXPECT_TRUE(eli.client.Room().IsMaster());

    Peer& fay = room.Join("Fay");
    eli.client.GuardRoom(false);
    room.world.Run(0.1);
    EXPECT_THAT(eli.arrivals, Contains(6)) << "without a guard all may come";
    EXPECT_TRUE(fay.client.IsInRoom());
}

/// How a guest fares who tries to be in the room all the time, and is removed 5 seconds after each entry.
/// Returns the share of ten minutes that it has spent there.
double ShareInside(bool leavesFirst) {
    GuardedRoom room;
    Peer& mal = room.Join("Mal", 0);
    int inside = 0, frames = 0;
    double since = 0, now = 0;
    // Takes the place of the traffic that GuardedRoom set up; here only entries and removals
    // count.
    room.world.everyFrame = [&] {
        now += World::FrameTime;
        ++frames;
        inside += mal.client.IsInRoom();
        if (!mal.client.IsInRoom()) {
            // Moved on in every frame outside, so that the 5 seconds run from the entry, however
            // long the wait for it was.
            since = now;
            mal.client.JoinRoom("room");
        } else if (now > since + 4.9 && leavesFirst) {
            mal.client.LeaveRoom();
        } else if (now > since + 5) {
            room.ada.client.RemovePlayer(mal.client.Room().Me().number);
            // Reset so that the removal is not asked for again in every frame until it takes
            // effect.
            since = now;
        }
    };
    room.world.Run(600);
    return double(inside) / frames;
}

TEST(StrangersTest, WhoComesBackAfterEachRemovalWaitsLongerAndLonger) {
    EXPECT_LT(ShareInside(false), 0.08);
    EXPECT_LT(ShareInside(true), 0.08);
}

TEST(StrangersTest, AFriendMistypesThePasswordTwiceAndAClassBehindOneAddressOftener) {
    GuardedRoom room;
    int player = 1;
    // All pupils connect from address 77. The player number goes up only after an entry, to stay
    // in step with the numbers in the room: the twelve attempts become players 2 to 13, four of
    // whom are removed.
    const auto join = [&](bool isRight) {
        Peer& peer = room.world.peers.emplace_back(std::make_unique<Peer>("Pupil")).operator*();
        peer.client.Connect(room.world.service.Connect(77), "test");
        room.world.Run(0.1);
        peer.client.JoinRoom("room");
        room.world.Run(2);
        if (!peer.client.IsInRoom())
            return false;
        ++player;
        isRight ? room.ada.client.LetIn(player) : room.ada.client.RemovePlayer(player);
        room.world.Run(0.1);
        return true;
    };
    for (const bool isRight : {false, false, true, true, true, false, true, true, true, false, true, true})
        EXPECT_TRUE(join(isRight)) << player;
}

TEST(StrangersTest, OnlyWhoDoesNothingIsTakenOut) {
    LocalWorld world({.delay = 0.2f, .jitter = 0.1f, .loss = 0.2f});
    Peer& ada = world.AddInRoom("Ada");
    world.Run(400);
    world.AddInRoom("Resting");
    Peer& loading = world.Add("Slow");
    loading.loadsAtOnce = false;
    world.Run(2);
    loading.client.JoinRoom("room");
    // It asks for the time as every client does, and takes a place.
    const std::unique_ptr<Link> idler = world.NewLink(), silent = world.NewLink();
    // Both links say hello, join and report their scene as ready, so neither counts as a player
    // who is still loading.
    for (const auto& link : {idler.get(), silent.get()})
        for (const Request& request :
             std::vector<Request>{Hello{.game = "test"}, JoinRoom{{"Mal"}, "room"}, SceneIsReady{}})
            link->Send(Delivery::Reliable, Pack(request));
    // Returns how many players Ada sees. Only idler goes on sending, one question about the time
    // per second; silent stays open but says nothing more.
    const auto run = [&](int seconds) {
        while (seconds-- > 0) {
            idler->Send(Delivery::State, Pack(AskTime{}));
            world.Run(1);
        }
        return ada.client.Room().Players().size();
    };
    // Ada, Resting, Slow and the two bare links.
    EXPECT_EQ(run(25), 5u);
    EXPECT_EQ(run(15), 4u);
    // A game that is busy for a while says nothing at all.
    EXPECT_EQ(run(250), 4u);
    // This makes 310 seconds in all. Slow is among those who are gone, as its scene was never
    // reported ready; Ada, who has done nothing for over 700 seconds, stays.
    EXPECT_EQ(run(20), 2u);
    EXPECT_THAT(loading.news, Contains("left: Removed"));
    EXPECT_TRUE(ada.client.IsInRoom());
}

TEST(StrangersTest, OneAddressCannotFillTheRoomsOfAllOthersButItsOwn) {
    constexpr unsigned School = 77;
    LocalWorld world;
    const auto add = [&](const std::string& nick, unsigned address) -> Peer& {
        Peer& peer = *world.peers.emplace_back(std::make_unique<Peer>(nick));
        peer.client.Connect(world.service.Connect(address), "test");
        world.Run(0.1);
        return peer;
    };
    for (int room = 0; room < 8; ++room)
        add("Host", 0).client.CreateRoom("room " + std::to_string(room), {.maximum = 4});
    add("Pupil", School).client.CreateRoom("class", {.maximum = 30});
    const auto join = [&](const std::string& room) {
        Peer& pupil = add("Pupil", School);
        pupil.client.JoinRoom(room);
        world.Run(2);
        return pupil.client.IsInRoom();
    };
    // Twenty visits bring at most three pupils to a room beside its host, within the maximum of 4,
    // so a full room is never the reason for a refusal. The limit is that of the address, at 12
    // places.
    int inside = 0;
    for (int visit = 0; visit < 20; ++visit)
        inside += join("room " + std::to_string(visit % 8));
    EXPECT_EQ(inside, 12);
    // The class was created from the pupils' own address, so fifteen more get in although the
    // twelve places elsewhere are taken.
    for (int pupil = 0; pupil < 15; ++pupil)
        EXPECT_TRUE(join("class")) << pupil;
}

/// Visitors behind one address who break off and come back.
struct Neighbours {
    Neighbours() {
        for (int room = 0; room < 8; ++room)
            Add("Host", 0).client.CreateRoom("room " + std::to_string(room), {.maximum = 4});
    }
    // The pass depends on the nick alone, so a new Peer with an old nick brings the same pass as
    // the one before it.
    Peer& Add(const std::string& nick, unsigned address) {
        Peer& peer = *world.peers.emplace_back(std::make_unique<Peer>(nick));
        peer.client.SetMyProperties({{"Pass", "pass of " + nick}});
        Connect(peer, address);
        return peer;
    }
    // Notes the link before its ownership goes to the client. A second call for the same peer
    // replaces the old link, so that Cut ends the newest one; Cut needs a peer that has been
    // through here.
    void Connect(Peer& peer, unsigned address) {
        std::unique_ptr<Link> link = world.service.Connect(address);
        links[&peer] = link.get();
        peer.client.Connect(std::move(link), "test");
        world.Run(0.1);
    }
    bool Join(Peer& peer, int room) {
        peer.client.JoinRoom("room " + std::to_string(room % 8));
        world.Run(2);
        return peer.client.IsInRoom();
    }
    void Cut(const Peer& peer) { world.service.Cut(*links[&peer]); }

    static constexpr unsigned Address = 77;
    LocalWorld world;
    std::map<const Peer*, const Link*> links;
};

// Visitors 0 to 11 go to rooms 0 to 7 and then 0 to 3, so rooms 0 and 1 have a host and two
// visitors each. One place of four is still free there, and the two refusals do not come from a
// full room.
TEST(StrangersTest, APlaceThatIsKeptIsOneOfTheTwelveOfItsAddress) {
    Neighbours all;
    std::vector<Peer*> visitors;
    for (int visitor = 0; visitor < 12; ++visitor) {
        visitors.push_back(&all.Add("Mal " + std::to_string(visitor), all.Address));
        EXPECT_TRUE(all.Join(*visitors.back(), visitor));
    }
    all.world.Run(70);
    for (const Peer* visitor : visitors)
        all.Cut(*visitor);
    all.world.Run(10);
    for (Peer* visitor : visitors)
        all.Connect(*visitor, all.Address);
    EXPECT_FALSE(all.Join(*visitors[0], 1)) << "into another room";
    EXPECT_FALSE(all.Join(all.Add("Mal", all.Address), 0)) << "as somebody else";
    EXPECT_TRUE(all.Join(*visitors[0], 0)) << "into its own place";
    all.world.Run(90);
    EXPECT_TRUE(all.Join(*visitors[1], 0)) << "when it is kept no more";
}

TEST(StrangersTest, AClubWhoseLineBreaksComesBackAsAWhole) {
    // Before their old connections are missed, and when their places are kept.
    for (const float secondsAway : {4, 30}) {
        Neighbours all;
        std::vector<Peer*> club;
        // Makes twelve new peers with the same nicks each time and has them all ask at once.
        // Twelve is also the limit of the address, so a single old place that was not given back
        // to its owner would leave somebody outside.
        const auto comeInside = [&] {
            club.clear();
            for (int member = 0; member < 12; ++member)
                club.push_back(&all.Add("Member " + std::to_string(member), all.Address));
            for (int member = 0; member < 12; ++member)
                club[std::size_t(member)]->client.JoinRoom("room " + std::to_string(member % 8));
            all.world.Run(2);
            return std::ranges::count_if(club, [](const Peer* member) { return member->client.IsInRoom(); });
        };
        EXPECT_EQ(comeInside(), 12);
        for (int round = 0; round < 2; ++round) {
            all.world.Run(70);
            for (const Peer* member : club)
                all.Cut(*member);
            all.world.Run(secondsAway);
            EXPECT_EQ(comeInside(), 12) << secondsAway;
        }
    }
}

TEST(StrangersTest, AHostWhoComesBackToAnEmptyGuardedRoomEndsNoOther) {
    Neighbours all;
    Peer& ada = all.Add("Ada", all.Address);
    ada.client.CreateRoom("guarded", {.isGuarded = true});
    all.world.Run(70);
    all.Cut(ada);
    all.world.Run(4);
    Peer& again = all.Add("Ada", all.Address);
    again.client.JoinRoom("guarded");
    all.world.Run(1);
    EXPECT_THAT(again.news, Contains("left: Removed")) << "nobody is left who could let her in";
    // The removal must not keep Ada from opening a room of the same name a second later.
    again.client.CreateRoom("guarded", {.isGuarded = true});
    all.world.Run(1);
    EXPECT_TRUE(again.client.IsInRoom());
}

TEST(StrangersTest, TheLobbyTellsOfRoomsOfOtherVersions) {
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada");
    // Not one of the world's peers, so run has to update and flush it by hand in each of its 90
    // frames.
    Peer older("Bo");
    older.client.Connect(world.service.Connect(), "older");
    const auto run = [&] {
        for (int frame = 0; frame < 90; ++frame) {
            world.Run(World::FrameTime);
            older.client.Update(World::FrameTime);
            older.client.Flush();
        }
        return older.client.RoomsElsewhere();
    };
    run();
    older.client.WatchRooms();
    EXPECT_EQ(run(), 1);
    // The room is counted but not listed, as it belongs to another version.
    EXPECT_THAT(older.client.Rooms(), IsEmpty());
    ada.client.ChangeRoom(0, true, false);
    EXPECT_EQ(run(), 0);
}

}  // namespace
