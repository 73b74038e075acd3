/*
 * Writes raw requests to a link, past the checks of the client class, and verifies that the
 * service drops, delays or ignores the sender while honest players keep their room, objects and
 * calls. Many tests start from a Stage: Ada, the master, is player 1, Bo is player 2 and Mal, who
 * speaks through a bare link, is player 3. A test queues messages, lets the world run, then looks
 * at how the link ended and at what the honest peers have recorded. View ids derive from player
 * numbers, so the order of entering matters throughout.
 */
#include "engine/rooms/Person.h"
#include "engine/rooms/testing/Peers.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Clients that are not our own: they send whatever they like.

namespace {

/// Two honest players in a room, and Mal.
struct Stage {
    // Ada, Bo and their objects exist before this body runs, because the members are initialised
    // in the order of their declaration. Mal therefore enters last and gets number 3.
    explicit Stage(SendingLimits limits = {}) : world({}, limits) {
        mal->Send(Delivery::Reliable, Pack(Hello{.game = "test"}));
        mal->Send(Delivery::Reliable, Pack(JoinRoom{{"Mal"}, "room"}));
        world.Run(0.1);
        EXPECT_EQ(ada.client.Room().Players().size(), 3u);
    }
    void Send(const std::string& message) {
        mal->Send(Delivery::Reliable, message);
        Run(0.1);
    }
    void Run(double seconds) {
        world.Run(seconds);
        // Empties Mal's inbox, so that what the service sends to it does not pile up.
        for (std::string left; mal->Receive(left);) {
        }
    }

    // The world has to come first: the peers, the objects and the link are made from it, and the
    // link is destroyed before it.
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada");
    Peer& bo = world.AddInRoom("Bo");
    const int nest = ada.Create({.templateName = "Nest"});
    const int tank = bo.CreateOwn({.templateName = "Tank"});
    std::unique_ptr<Link> mal = world.NewLink();
};

constexpr int Gate = 200, Free = 40'000;
// Holds for Mal's first visit. Whoever leaves and joins again gets the next free number, and with
// it other views.
constexpr int Mine = FirstViewOf(3);

TEST(HostileTest, OffendersAreDroppedAndNobodyElseNotices) {
    const int nest = FirstViewOf(1), tank = FirstViewOf(2);
    const std::string values = PackValues({1, "two"});
    // Lacks its last byte, so that whoever reads the values runs out of data before the end.
    const std::string broken = values.substr(0, values.size() - 1);
    std::string states;
    AddState(states, {Mine, broken});
    // Each message has to be enough for a drop by itself. The id `tank + 9`, for example, lies
    // among Bo's views although Mal names itself as the owner, and `Mine` with owner 2 is the
    // reverse.
    const std::pair<const char*, std::string> offences[]{
        {"nothing", ""},
        {"an unknown request", "\x7F"},
        {"something behind a request", Pack(LeaveRoom{}) + "x"},
        {"a second hello", Pack(Hello{.game = "test"})},
        {"too long", Pack(SendCall{0, Gate, std::string(200'000, 'x'), {}})},
        {"a room within a room", Pack(CreateRoom{})},
        {"a new scene", Pack(LoadScene{"Mine"})},
        {"a change to the room", Pack(ChangeRoom{1, false, false})},
        {"a removal", Pack(RemovePlayer{1})},
        {"properties of others", Pack(SetProperties{1, {{"Team", 2}}})},
        {"somebody else's id", Pack(CreateObject{{.view = tank + 9, .owner = 3}, {}})},
        {"an object for somebody else", Pack(CreateObject{{.view = Mine, .owner = 2}, {}})},
        {"an object for the room", Pack(CreateObject{{.view = Mine, .owner = 0}, {}})},
        {"endless views", Pack(CreateObject{{.view = Mine, .views = 1 << 30, .owner = 3}, {}})},
        {"broken data", Pack(CreateObject{{.view = Mine, .owner = 3}, broken})},
        {"the end of the nest", Pack(DestroyObject{nest})},
        {"the end of the tank", Pack(DestroyObject{tank})},
        {"the end of a gate", Pack(DestroyObject{Gate})},
        {"the end of what all may take", Pack(DestroyObject{Free})},
        {"a hand on the tank", Pack(SetOwner{tank, 3})},
        {"a hand on a gate", Pack(SetOwner{Gate, 3})},
        {"broken arguments", Pack(SendCall{0, Gate, "Open", {broken}})},
        {"broken states", Pack(SendStates{0, {states}})},
        {"a bundle that ends too soon", "\x7E\x10x"},
        {"a bundle in a bundle", "\x7E\x06\x7E\x02\x07"},
        {"an endless template name",
         Pack(CreateObject{{.view = Mine, .templateName = std::string(100'000, 'x'), .owner = 3}, {}})},
        {"a scene that never came", Pack(FollowScene{})},
    };
    for (const auto& [name, message] : offences) {
        SCOPED_TRACE(name);
        // A new stage for each offence, since the one before has cost Mal its link.
        Stage stage;
        stage.Send(message);
        EXPECT_EQ(stage.mal->Ended(), Ending::Misbehaved);
        // The offence must not have been passed on either: no call has arrived, no scene was
        // loaded, and nest and tank are still there.
        for (const Peer* honest : {&stage.ada, &stage.bo}) {
            EXPECT_EQ(honest->client.Room().Players().size(), 2u);
            EXPECT_THAT(honest->Views(), ElementsAre(nest, tank));
            EXPECT_THAT(honest->calls, IsEmpty());
            EXPECT_EQ(honest->client.Room().Scene(), "");
        }
    }
}

TEST(HostileTest, WhoIsDroppedAtTheDoorLeavesNobodyInTheRoom) {
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada");
    Peer& mal = world.Add("Mal");
    // Far too long for a pass, but the request to join looks ordinary. The service has to find out
    // while it is letting Mal in.
    mal.client.SetMyProperties({{PassProperty, std::string(100, 'x')}});
    world.Run(0.1);
    mal.client.JoinRoom("room");
    world.Run(0.1);
    EXPECT_THAT(mal.news, testing::Contains("disconnected: Misbehaved"));
    // Ada and Bo make two. A Mal who was entered before the drop would be the third.
    EXPECT_EQ(world.AddInRoom("Bo").client.Room().Players().size(), 2u);
    ada.client.LeaveRoom();
    world.Run(0.1);
    // The last peer added is Bo. If a trace of Mal had stayed in the room, it could have inherited
    // the master's place when Ada left.
    EXPECT_TRUE(world.peers.back()->client.Room().IsMaster());
}

TEST(HostileTest, WhatMayBeBadLuckIsIgnored) {
    Stage stage;
    std::string states;
    AddState(states, {stage.tank, PackValues({1})});
    // An honest client can send such things when news crosses on the way: the object is gone, its
    // owner has changed or the player has left. So they are swallowed without a drop.
    for (const std::string& message :
         {Pack(DestroyObject{Mine}), Pack(SendCall{0, FirstViewOf(9), "Fire", {}}), Pack(SetOwner{Mine, 1}),
          Pack(SendCall{77, Gate, "Open", {}}), Pack(SendStates{0, {states}})})
        stage.Send(message);
    EXPECT_EQ(stage.mal->Ended(), std::nullopt);
    EXPECT_THAT(stage.ada.calls, IsEmpty());
    EXPECT_THAT(stage.ada.states, IsEmpty());
}

TEST(HostileTest, WhoFillsPropertiesUpLeavesTheMasterRoomForItsOwn) {
    // Once for the properties of the room, once for those that Mal has as player 3.
    for (const int owner : {int(SetProperties::OfRoom), 3}) {
        Stage stage;
        const auto properties = [&](Peer& peer) -> const ValueTable& {
            const KnownRoom& room = peer.client.Room();
            return owner == 3 ? room.FindPlayer(3)->properties : room.Options().properties;
        };
        // Offers 60 entries of 1'000 characters. How many of them are taken is left open; more
        // than ten have to be there for the test to mean anything.
        for (int junk = 0; junk < 60; ++junk)
            stage.mal->Send(Delivery::Reliable,
                            Pack(SetProperties{owner, {{std::to_string(junk), std::string(1'000, '?')}}}));
        stage.world.Run(0.1);
        EXPECT_GT(properties(stage.bo).size(), 10u);

        const ValueTable map{{"Map", std::string(owner == 3 ? 20'000 : 45'000, 'x')}};
        owner == 3 ? stage.ada.client.SetPlayerProperties(3, map) : stage.ada.client.SetRoomProperties(map);
        stage.world.Run(0.1);
        ASSERT_TRUE(stage.ada.client.IsInRoom());
        EXPECT_EQ(properties(stage.bo).count("Map"), 1u);
        // Whatever had to give way for the map must have gone from both tables alike, or the
        // players would see different rooms.
        EXPECT_TRUE(properties(stage.ada) == properties(stage.bo));
    }
}

TEST(HostileTest, FloodsEndWithTheirSender) {
    const std::string call = Pack(SendCall{SendCall::ToOthersAndLater, Gate, "Spam", {}});
    const std::string large = Pack(SendCall{0, Gate, std::string(10'000, 'x'), {}});
    const std::string properties = Pack(SetProperties{-1, {{"a", std::string(90'000, 'x')}}});
    const SendingLimits small{.messagesPerSecond = 100, .bytesPerSecond = 10'000};
    // The short call breaks the limit of 100 messages a second. The large one breaks that of
    // bytes, as a single one is worth a whole second of them.
    for (const std::string& message : {call, large}) {
        Stage stage(small);
        for (int i = 0; i < 2'000; ++i)
            stage.mal->Send(Delivery::Reliable, message);
        stage.Send(message);
        EXPECT_EQ(stage.mal->Ended(), Ending::Misbehaved);
        // Some calls may pass before the limit is reached, but not the 2'001 that were sent.
        EXPECT_LE(stage.ada.calls.size(), 1'000u);
        EXPECT_EQ(stage.ada.client.Room().Players().size(), 2u);
    }

    // Within the rate, but the service would have to keep it all.
    const std::string kept = Pack(SendCall{SendCall::ToOthersAndLater, Gate, std::string(100'000, 'x'), {}});
    for (const std::string& message : {kept, properties}) {
        // Rates so high that they cannot be the reason for the drop. A hundred messages of 100'000
        // characters come to 10 MB.
        Stage stage({.messagesPerSecond = 1e6,
                     .bytesPerSecond = 1e9,
                     .workPerSecond = 1e9,
                     .guests = {.bytesPerSecond = 1e9}});
        for (int i = 0; i < 100; ++i)
            stage.mal->Send(Delivery::Reliable, message);
        stage.Send(message);
        EXPECT_EQ(stage.mal->Ended(), Ending::Misbehaved);
    }
}

TEST(HostileTest, SmallWritesToAHugeTableStayCheap) {
    Stage stage;
    const auto secondsForWrites = [&] {
        // Processor time rather than time on the clock, so that a busy machine disturbs the
        // comparison less.
        const std::clock_t start = std::clock();
        for (int i = 0; i < 500; ++i)
            stage.mal->Send(Delivery::Reliable, Pack(SetProperties{0, {{"a", i}}}));
        stage.world.service.Step(1);
        return double(std::clock() - start) / CLOCKS_PER_SEC;
    };
    const double whileEmpty = secondsForWrites();
    ValueTable many;
    for (int key = 0; key < 8'000; ++key)
        many[std::to_string(key)] = true;
    stage.Send(Pack(SetProperties{0, many}));
    // Looking through the whole table at each write would touch 500 times 8'000 entries, four
    // million. The 0.05 seconds absorb noise when the first measurement is close to zero.
    EXPECT_LT(secondsForWrites(), 10 * whileEmpty + 0.05);
    EXPECT_EQ(stage.mal->Ended(), std::nullopt);
}

TEST(HostileTest, TheRoomListCostsWhoAsksForIt) {
    LocalWorld world({}, {.messagesPerSecond = 50});
    for (int room = 0; room < 30; ++room) {
        Peer& host = world.Add("Host");
        world.Run(0.05);
        host.client.CreateRoom("");
    }
    const auto fateOf = [&](const Request& request, int times) {
        // A link for each fate, so that nothing used up by one case counts against the next.
        const std::unique_ptr<Link> mal = world.NewLink();
        mal->Send(Delivery::Reliable, Pack(Hello{.game = "test"}));
        while (times-- > 0)
            mal->Send(Delivery::Reliable, Pack(request));
        world.Run(0.1);
        for (std::string left; mal->Receive(left);) {
        }
        return mal->Ended();
    };
    EXPECT_EQ(fateOf(WatchRooms{}, 3), std::nullopt);
    // Forty questions and a hello are fewer than the 50 messages allowed per second. What ends the
    // link is the cost of answering with thirty rooms.
    EXPECT_EQ(fateOf(WatchRooms{}, 40), Ending::Misbehaved);
    // One request can be too much as well: it names a thousand properties to be listed.
    EXPECT_EQ(fateOf(CreateRoom{.options = {.listed = std::vector<std::string>(1'000, "a")}}, 1),
              Ending::Misbehaved);
}

TEST(HostileTest, WhoChangesALargeListingAllTheTimeIsHeardRarely) {
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada", {.listed = {"Map"}});
    Peer &mal = world.Add("Mal"), &bo = world.Add("Bo");
    world.Run(0.1);
    mal.client.CreateRoom("den", {.listed = {"Map"}});
    bo.client.WatchRooms();
    std::set<std::string> heard;
    for (int second = 0; second < 20; ++second) {
        const std::string map = std::to_string(second);
        ada.client.SetRoomProperties({{"Map", map}});
        mal.client.SetRoomProperties({{"Map", map + std::string(1'400, 'm')}});
        world.Run(1.2);
        for (const ListedRoom& room : bo.client.Rooms())
            if (const auto told = room.properties.find("Map"); told != room.properties.end())
                heard.insert(room.name + std::get<std::string>(told->second));
        EXPECT_TRUE(heard.contains("room" + map)) << "who says little is heard at once";
    }
    // Ada's twenty values are all in the set, as checked above. That leaves at most five of Mal's
    // twenty for 24 seconds.
    EXPECT_LT(heard.size(), 20 + 6u);
}

TEST(HostileTest, WhoKnocksWithoutEndIsDropped) {
    LocalWorld world;
    const std::unique_ptr<Link> mal = world.NewLink();
    mal->Send(Delivery::Reliable, Pack(Hello{.game = "test"}));
    // No such room exists, so each knock ends in a refusal. Refusals have to count too, or one
    // could ask forever.
    for (int knock = 0; knock < 300; ++knock)
        mal->Send(Delivery::Reliable, Pack(JoinRoom{{"Mal"}, "nowhere"}));
    world.Run(0.1);
    for (std::string left; mal->Receive(left);) {
    }
    EXPECT_EQ(mal->Ended(), Ending::Misbehaved);
}

TEST(HostileTest, VisitorsLeaveLittleBehindAndCostNobodyElseTheirs) {
    // Visitors who hang up at once may leave less behind than those who stay, hence the two bounds
    // below.
    for (const bool stay : {false, true}) {
        Stage stage(SendingLimits::None());
        stage.ada.client.CallOthers(stage.nest, "Grow", {}, RoomClient::Keep::ForLaterPlayers);
        std::vector<std::unique_ptr<Link>> visitors;
        for (int visit = 0; visit < 6; ++visit) {
            Link& visitor = *visitors.emplace_back(stage.world.NewLink());
            visitor.Send(Delivery::Reliable, Pack(Hello{.game = "test"}));
            visitor.Send(Delivery::Reliable, Pack(JoinRoom{{"Mal"}, "room"}));
            const std::string values = PackValues({std::string(100'000, 'x')});
            for (int call = 0; call < 60; ++call)
                visitor.Send(Delivery::Reliable,
                             Pack(SendCall{SendCall::ToOthersAndLater, Gate, "Spam", {values}}));
            // Before the world runs, so that the service finds the calls and the end of their
            // sender together.
            if (!stay)
                visitors.clear();
            stage.world.Run(0.05);
        }
        const Peer& cy = stage.world.AddInRoom("Cy");
        // Out of 360 calls of 100'000 characters each. Whoever comes later would otherwise have to
        // receive 36 MB.
        EXPECT_LE(cy.calls.size(), stay ? 250u : 42u);
        // Ada's call is the oldest that is kept. Being first here shows that newer ones did not
        // push it out.
        EXPECT_EQ(cy.calls.at(0).method, "Grow");
        EXPECT_THAT(cy.Views(), ElementsAre(stage.nest, stage.tank));
    }
}

TEST(HostileTest, ManySmallVisitorsCostAGoneMasterNothing) {
    Stage stage(SendingLimits::None());
    // Larger than any single call of Mal's and older than all of them. Dropping the largest or the
    // oldest first would therefore hit this one, and its sender is no longer there.
    stage.ada.client.CallOthers(stage.nest, "Grow", {std::string(110'000, 'x')},
                                RoomClient::Keep::ForLaterPlayers);
    stage.ada.client.LeaveRoom();
    const std::string values = PackValues({std::string(100'000, 'x')});
    for (int visit = 0; visit < 50; ++visit) {
        // Mal is already in the room when the loop begins, so each pass calls, leaves and joins
        // again, under a new number each time.
        stage.mal->Send(Delivery::Reliable,
                        Pack(SendCall{SendCall::ToOthersAndLater, Gate, "Spam", {values}}));
        stage.mal->Send(Delivery::Reliable, Pack(LeaveRoom{}));
        stage.Send(Pack(JoinRoom{{"Mal"}, "room"}));
    }
    EXPECT_THAT(stage.bo.Views(), ElementsAre(stage.nest, stage.tank));
    EXPECT_EQ(stage.world.AddInRoom("Cy").calls.at(0).method, "Grow");
}

TEST(HostileTest, ViewsCountAsWhatIsKept) {
    Stage stage(SendingLimits::None());
    // Has to follow the numbers that Mal gets with each return, 3 to 8, because creating an object
    // among another player's views is an offence.
    for (int visitor = 3; visitor < 9; ++visitor) {
        for (int view = FirstViewOf(visitor); view < FirstViewOf(visitor) + 480 * 64; view += 64) {
            const RoomObject object{.view = view, .views = 64, .owner = visitor, .outlivesOwner = true};
            stage.mal->Send(Delivery::Reliable, Pack(CreateObject{object, {}}));
        }
        stage.mal->Send(Delivery::Reliable, Pack(LeaveRoom{}));
        stage.Send(Pack(JoinRoom{{"Mal"}, "room"}));
    }
    // Six visits with 480 objects each would be 2'880. By number alone that may look harmless, but
    // each object takes up 64 views.
    EXPECT_LT(stage.world.AddInRoom("Cy").objects.size(), 2'000u);
}

TEST(HostileTest, ComingBackGivesNoFurtherArmy) {
    Stage stage(SendingLimits::None());
    for (int visitor = 3; visitor < 9; ++visitor) {
        for (int view = FirstViewOf(visitor); view < FirstViewOf(visitor) + 400; ++view)
            stage.mal->Send(Delivery::Reliable,
                            Pack(CreateObject{{.view = view, .owner = visitor, .outlivesOwner = true}, {}}));
        stage.mal->Send(Delivery::Reliable, Pack(LeaveRoom{}));
        stage.Send(Pack(JoinRoom{{"Mal"}, "room"}));
    }
    // Six visits offer 2'400 objects that outlive their owner. At most 2'000 stay, besides nest
    // and tank. Ada was there all along, so she must also have been told of those that went.
    EXPECT_LE(stage.ada.objects.size(), 2'002u);
    EXPECT_TRUE(stage.ada.objects.contains(stage.tank));
}

TEST(HostileTest, ComingBackPushesOutNothingThatAFriendHasLeft) {
    constexpr int Friend = 4, Things = 600, Empty = 980;
    Stage stage(SendingLimits::None());
    const auto make = [](Link& link, int player, int objects, const std::string& values) {
        // The objects outlive the player who leaves at the end. Leaving is what turns them into
        // things left behind.
        for (int view = FirstViewOf(player); view < FirstViewOf(player) + objects; ++view)
            link.Send(Delivery::Reliable,
                      Pack(CreateObject{{.view = view, .owner = player, .outlivesOwner = true}, values}));
        link.Send(Delivery::Reliable, Pack(LeaveRoom{}));
    };
    const std::unique_ptr<Link> other = stage.world.NewLink();
    other->Send(Delivery::Reliable, Pack(Hello{.game = "test"}));
    // Eve joins while Mal is still in the room and so becomes player 4. Mal's later visits get 5,
    // 6 and 7.
    other->Send(Delivery::Reliable, Pack(JoinRoom{{"Eve"}, "room"}));
    make(*other, Friend, Things, PackValues({std::string(500, 'x')}));
    stage.Run(0.1);
    for (const int visitor : {3, 5, 6, 7}) {
        make(*stage.mal, visitor, Empty, {});
        stage.Send(Pack(JoinRoom{{"Mal"}, "room"}));
    }
    // The first and the last of Eve's 600 stand for the rest. Mal's four visits brought 3'920
    // empty objects, which have to make room among themselves.
    EXPECT_TRUE(stage.ada.objects.contains(FirstViewOf(Friend)));
    EXPECT_TRUE(stage.ada.objects.contains(FirstViewOf(Friend) + Things - 1));
}

// The master answers each arrival with the state of the whole match, and would be dropped for the flood.
TEST(HostileTest, APlayerArrivesInASceneOnce) {
    Stage stage;
    // One at a time, with the world running in between, so that the repeats come as separate
    // arrivals and not as one.
    for (int i = 0; i < 3; ++i)
        stage.Send(Pack(SceneIsReady{}));
    EXPECT_EQ(std::ranges::count(stage.ada.arrivals, 3), 1);
}

TEST(HostileTest, AStreamOfVisitorsDoesNotGetTheMasterDropped) {
    Stage stage;
    stage.world.everyFrame = [&] {
        // Takes the list away while reading it, so that each newcomer is answered once and not
        // again in the next frame.
        for (const int newcomer : std::exchange(stage.ada.arrivals, {}))
            stage.ada.client.CallPlayer(newcomer, stage.nest, "Match", {std::string(80'000, 'x')});
    };
    // Makes Ada send up to 12 MB within 4.5 seconds, through no doing of her own. Counted like
    // anybody's traffic, that could pass for a flood.
    for (int visit = 0; visit < 150; ++visit) {
        const std::unique_ptr<Link> visitor = stage.world.NewLink();
        for (const Request& request :
             std::vector<Request>{Hello{.game = "test"}, JoinRoom{{"Mal"}, "room"}, SceneIsReady{}})
            visitor->Send(Delivery::Reliable, Pack(request));
        stage.world.Run(0.03);
    }
    EXPECT_TRUE(stage.ada.client.IsInRoom());
    stage.world.Run(1);
    EXPECT_TRUE(stage.world.AddInRoom("Cy").client.IsInRoom());
}

TEST(HostileTest, WhoComesAndGoesWithoutEndKeepsNobodyOut) {
    Stage stage;
    for (int visit = 0; visit < 100; ++visit) {
        const std::unique_ptr<Link> visitor = stage.world.service.Connect(77);
        for (const Request& request : std::vector<Request>{Hello{.game = "test"}, JoinRoom{{"Eve"}, "room"}})
            visitor->Send(Delivery::Reliable, Pack(request));
        // The link goes at the end of each pass, so a hundred visitors come and go within three
        // seconds, and Cy needs a place right after.
        stage.world.Run(0.03);
    }
    EXPECT_TRUE(stage.world.AddInRoom("Cy").client.IsInRoom());
}

TEST(HostileTest, OnlyWhoSendsMuchIsLate) {
    Stage stage;
    const std::string values = PackValues({std::string(100'000, 'x')});
    for (int call = 0; call < 10; ++call)
        stage.mal->Send(Delivery::Reliable, Pack(SendCall{0, Gate, "Spam", {values}}));
    stage.mal->Send(Delivery::Reliable, Pack(SendCall{0, Gate, "Last", {}}));
    // Sent after Mal's megabyte, yet it has to reach Bo ahead of nearly all of it: one sender's
    // backlog must not hold up another's call.
    stage.ada.client.CallOthers(stage.nest, "Grow", {});
    stage.world.Run(0.5);
    // What a line carries in a moment, and the honest call among it.
    EXPECT_LE(stage.bo.calls.size(), 4u);
    EXPECT_EQ(std::ranges::count(stage.bo.calls, "Grow", &RoomCall::method), 1);
    stage.world.Run(12);
    // Ten large calls, "Last" and "Grow". Nothing was thrown away, only delayed, and "Last" comes
    // at the end because the order of one sender is kept.
    ASSERT_EQ(stage.bo.calls.size(), 12u);
    EXPECT_EQ(stage.bo.calls.back().method, "Last");
    EXPECT_EQ(stage.mal->Ended(), std::nullopt);
}

// Each may make the others dress an avatar anew.
TEST(HostileTest, AGuestChangesNamesAndPropertiesSlowly) {
    Stage stage;
    // Leaves out the news of people entering, so that the count below covers the changes alone.
    stage.bo.news.clear();
    for (int change = 0; change < 600; ++change)
        stage.mal->Send(Delivery::Reliable, change % 2 ? Pack(SetNick{"Mal " + std::to_string(change)})
                                                       : Pack(SetProperties{-1, {{"Avatar", change}}}));
    stage.ada.client.SetMyProperties({{"Team", 1}});
    stage.world.Run(0.5);
    EXPECT_LE(stage.bo.news.size(), 340u);
    EXPECT_THAT(stage.bo.news, testing::Contains("1.Team"));
    stage.world.Run(6);
    EXPECT_EQ(stage.mal->Ended(), std::nullopt);
    // The final change, 599, is odd and therefore a nick. Slowing Mal down must not lose the state
    // it ends with.
    EXPECT_EQ(stage.bo.client.Room().FindPlayer(3)->nick, "Mal 599");
}

TEST(HostileTest, AGuestFillsTheRoomWithObjectsSlowlyAndNotForLong) {
    Stage stage;
    for (int view = Mine; view < Mine + 1'100; ++view)
        stage.mal->Send(Delivery::Reliable, Pack(CreateObject{{.view = view, .owner = 3}, {}}));
    // The master may, for a map that players have made.
    for (int object = 0; object < 900; ++object)
        stage.ada.Create({.templateName = "Wall"});
    stage.world.Run(1);
    // So between 100 and 130 of Mal's objects get through in the first second, while all 900 of
    // the master's do.
    EXPECT_LE(stage.ada.objects.size(), 2 + 900 + 130u);
    EXPECT_GE(stage.bo.objects.size(), 2 + 900 + 100u);
    // As many as a map may have are his to create.
    stage.Run(43);
    EXPECT_GE(stage.bo.objects.size(), 2 + 900 + 900u);
    stage.Run(10);
    // The rest of the 1'100 exceed what one guest may have. Its objects don't outlive it, which
    // leaves the 900 walls, the nest and the tank.
    EXPECT_EQ(stage.mal->Ended(), Ending::Misbehaved);
    EXPECT_EQ(stage.bo.objects.size(), 902u);
}

TEST(HostileTest, SmallQuestionsPayForLargeAnswers) {
    ValueTable many{{"listed", ValueList(1'500, true)}};
    for (int key = 0; key < 8'000; ++key)
        many[std::to_string(key)] = true;
    const std::vector<Request> watching{WatchRooms{}}, visiting{JoinRoom{{"Mal"}, "room"}, LeaveRoom{}};
    // Nine visits are eighteen requests, far below 200 a second, but each entry is answered with a
    // room of more than 8'000 properties. The limit on short visits is lifted so that it isn't the
    // cause.
    for (const auto& [requests, times] : {std::pair(watching, 400), std::pair(visiting, 9)}) {
        LocalWorld world({}, {.messagesPerSecond = 200, .guests = {.shortVisitsPerSecond = 1e9}});
        world.AddInRoom("Ada", {.properties = many, .listed = {"listed"}});
        const std::unique_ptr<Link> mal = world.NewLink();
        mal->Send(Delivery::Reliable, Pack(Hello{.game = "test"}));
        for (int time = 0; time < times; ++time)
            for (const Request& request : requests)
                mal->Send(Delivery::Reliable, Pack(request));
        world.Run(0.1);
        for (std::string left; mal->Receive(left);) {
        }
        EXPECT_EQ(mal->Ended(), Ending::Misbehaved) << times;
    }
}

TEST(HostileTest, ABundleEndsWithItsSender) {
    // The first is a right that a guest lacks, the second comes from another protocol. Which
    // ending follows doesn't matter here, just that there is one.
    for (const Request& last : {Request(LoadScene{"Mine"}), Request(Hello{.protocol = 0})}) {
        Stage stage;
        Bundle bundle;
        bundle.Add(Pack(SendCall{0, Gate, "Before", {}}));
        bundle.Add(Pack(last));
        bundle.Add(Pack(SendCall{0, Gate, "After", {}}));
        stage.Send(*bundle.Take());
        EXPECT_NE(stage.mal->Ended(), std::nullopt);
        // What stands before the offence was valid and is delivered. What follows it in the same
        // bundle must not be, although it has already arrived.
        ASSERT_EQ(stage.ada.calls.size(), 1u);
        EXPECT_EQ(stage.ada.calls[0].method, "Before");
    }
}

TEST(HostileTest, CallsKeepTheirNamesWhenTheNumbersAreUsedUp) {
    Stage stage;
    stage.ada.client.CallOthers(stage.nest, "Early", {}, RoomClient::Keep::ForLaterPlayers);
    stage.world.Run(0.1);
    // Addressed to a player who doesn't exist, so the names are used up without anybody being
    // called.
    for (int method = 0; method < 1'100; ++method)
        stage.mal->Send(Delivery::Reliable, Pack(SendCall{77, Gate, std::to_string(method), {}}));
    stage.world.Run(0.1);
    stage.ada.client.CallOthers(stage.nest, "Late", {}, RoomClient::Keep::ForLaterPlayers);
    // Bo hears both calls as they are made, Cy later from what was kept. Letting Cy in, which
    // happens before the first pass, also gives "Late" the time to reach Bo.
    for (const Peer* peer : {&stage.bo, &stage.world.AddInRoom("Cy")}) {
        ASSERT_EQ(peer->calls.size(), 2u);
        EXPECT_EQ(peer->calls[0].method + peer->calls[1].method, "EarlyLate");
    }
}

TEST(HostileTest, TheLatestCallIsNotPushedOutByAStrangers) {
    Stage stage;
    for (int weapon = 1; weapon <= 3; ++weapon)
        stage.bo.client.CallOthers(stage.tank, "Draw", {weapon}, RoomClient::Keep::Latest);
    stage.world.Run(0.1);
    // Same object and same method as Bo's, differing just in the sender. If the latest call were
    // kept without regard to who made it, this one would replace Bo's.
    stage.Send(Pack(SendCall{SendCall::ToOthersAndLatest, stage.tank, "Draw", {PackValues({9})}}));
    const Peer& cy = stage.world.AddInRoom("Cy");
    // Bo's third call and Mal's. The first two of Bo's were replaced by his own, whereas Ada, who
    // was there, has heard all four.
    ASSERT_EQ(cy.calls.size(), 2u);
    EXPECT_TRUE(cy.calls[0].sender.isOwner && cy.calls[0].arguments == ValueList{3});
    EXPECT_EQ(stage.ada.calls.size(), 4u);
}

TEST(HostileTest, ABusyMasterIsNoFlood) {
    Stage stage;
    stage.world.everyFrame = [&] {
        // Keeps the calls of eight seconds, a hundred a frame, from piling up in the test.
        stage.bo.calls.clear();
        for (int call = 0; call < 100; ++call)
            stage.ada.client.CallOthers(stage.nest, "Bite", {call});
    };
    stage.world.Run(8);
    EXPECT_TRUE(stage.ada.client.IsInRoom());

    Peer alone("Ada");
    alone.client.PlayOffline();
    // All in one go before the next update. Someone who plays alone has nobody to flood and must
    // not be thrown out of the own room.
    for (int write = 0; write < 25'000; ++write)
        alone.client.SetMyProperties({{"Resources", write}});
    alone.client.Update(0.01);
    EXPECT_TRUE(alone.client.IsInRoom());
}

TEST(HostileTest, OthersOfTheNetworkAreNotLetIn) {
    LocalWorld world;
    const auto fateOf = [&](const std::string& message, double patience = 0.1) {
        const std::unique_ptr<Link> link = world.NewLink();
        // An empty message means that nothing is sent at all, for a link that opens and then stays
        // silent.
        if (!message.empty())
            link->Send(Delivery::Reliable, message);
        world.Run(patience);
        return link->Ended();
    };
    EXPECT_EQ(fateOf(Pack(Hello{.protocol = 99, .game = "test"})), Ending::OtherVersion);
    EXPECT_EQ(fateOf(Pack(JoinAnyRoom{})), Ending::Misbehaved);
    // A link that never introduces itself is given some time, so this case has to wait longer than
    // the others.
    EXPECT_EQ(fateOf("", 12), Ending::Misbehaved);
}

TEST(HostileTest, GarbledTalkHarmsNobody) {
    LocalWorld world({}, SendingLimits::None());
    Peer& ada = world.AddInRoom("Ada");
    Peer& bo = world.AddInRoom("Bo");
    const std::string values = PackValues({1, "two", Vector3(), ValueList{true}});
    // A fixed seed, so that a failure can be repeated.
    Random random(5);
    std::unique_ptr<Link> mal;
    int entries = 0;
    world.everyFrame = [&] {
        // Damaged messages often get Mal dropped, so it comes back as soon as that has happened.
        // Otherwise the test would soon be talking to nobody.
        if (!mal || mal->Ended()) {
            mal = world.NewLink();
            mal->Send(Delivery::Reliable, Pack(Hello{.game = "test"}));
            mal->Send(Delivery::Reliable, Pack(JoinRoom{{"Mal"}, "room"}));
            ++entries;
            return;
        }
        for (std::string left; mal->Receive(left);) {
        }
        // The players are ordered by number, so the last is the latest to enter, as a rule Mal
        // itself.
        const int number = ada.client.Room().Players().rbegin()->first;
        // The upper bound is not included: half of the time one of Mal's own first five views,
        // else one from 1 to 299.
        const int view = random.Int(0, 2) ? FirstViewOf(number) + random.Int(0, 5) : random.Int(1, 300);
        std::string states;
        AddState(states, {view, values});
        const std::string messages[]{
            Pack(CreateObject{{.view = view, .templateName = "Unit", .owner = number}, values}),
            Pack(SendCall{random.Int(-2, 4), view, "Fire", {values}}),
            Pack(SendStates{random.Int(0, 70'000), {states}}),
            Pack(SetProperties{-1, {{"Team", 2}}}),
            Pack(SetOwner{view, random.Int(0, 4)}),
            Pack(DestroyObject{view}),
            Pack(SendVoice{0, {"sound"}})};
        for (int i = 0; i < 5; ++i) {
            std::string message = messages[random.Int(0, std::size(messages))];
            // One message in three gets one byte replaced. The others stay valid, so that garbled
            // ones meet a room in which things really happen.
            if (random.Int(0, 3) == 0)
                message[static_cast<std::size_t>(random.Int(0, static_cast<int>(message.size())))] =
                    static_cast<char>(random.Int(0, 256));
            mal->Send(Delivery::Reliable, message);
        }
    };
    world.Run(60);
    // Has to come before the link is reset, for the old function would see no link and open
    // another.
    world.everyFrame = [] {};
    mal.reset();
    world.Run(0.2);
    // Guards the test itself: without many returns and much that got through to Ada, the checks
    // below would prove little.
    EXPECT_GT(entries, 20);
    EXPECT_GT(ada.calls.size(), 100u);
    EXPECT_GT(ada.states.size(), 20u);

    // Now that Mal is gone, one honest call has to arrive, and nothing else with it.
    ada.calls.clear();
    bo.client.CallMaster(Gate, "StillHere", {});
    world.Run(0.1);
    ASSERT_EQ(ada.calls.size(), 1u);
    EXPECT_EQ(ada.client.Room().Players().size(), 2u);
    EXPECT_EQ(bo.client.Room().Players().size(), 2u);
    // Mal has given some away.
    EXPECT_EQ(ada.Views(), bo.Views());
}

/// How many scenes a guest has heard of after ten seconds, during each of which its master chose so many.
/// Once it was dropped the guest is alone.
std::pair<std::size_t, std::size_t> ScenesAndPlayers(int perSecond) {
    LocalWorld world;
    Peer &mal = world.AddInRoom("Mal"), &bo = world.AddInRoom("Bo");
    // Ten seconds in all, whatever the rate: at 20 per second, 200 scenes 0.05 seconds apart. Mal
    // enters first and is therefore the master.
    for (int scene = 0; scene < 10 * perSecond; ++scene) {
        mal.client.LoadScene("Yard");
        world.Run(1.0 / perSecond);
    }
    return {std::size_t(std::ranges::count(bo.news, "scene Yard")), bo.client.Room().Players().size()};
}

TEST(HostileTest, AMasterWhoHurriesFromSceneToSceneIsDropped) {
    EXPECT_THAT(ScenesAndPlayers(1), testing::Pair(10, 2));
    // Of 200 scenes Bo hears five before Mal is dropped and he is alone. Once a second, all ten
    // arrive and both stay.
    EXPECT_THAT(ScenesAndPlayers(20), testing::Pair(5, 1));
}

/// By the time that a scene is loaded, its master has sent two more.
struct SlowPlayer : Peer {
    using Peer::Peer;

    void OnSceneChanged() override {
        // A newer scene is already known, so loading this one would be wasted. It isn't reported
        // as ready either.
        if (client.IsSceneOutdated())
            return;
        objects.clear();
        ++loads;
        // Lets the world go on in the middle of loading, as it does during a long one. The
        // function has to be set before the first scene comes, since calling an empty one throws.
        whileLoading();
        client.SceneIsReady();
    }

    std::function<void()> whileLoading;
    int loads = 0;
};

TEST(HostileTest, NobodyLoadsMoreThanOneSceneInAFrameOrOneThatIsOver) {
    LocalWorld world({}, SendingLimits::None());
    Peer& mal = world.AddInRoom("Mal");
    const auto owned = std::make_unique<SlowPlayer>("Bo");
    SlowPlayer& bo = *owned;
    // Connected by hand rather than added to the world, so that Bo is updated in `update` alone
    // and not by the world running inside his own callback.
    bo.client.Connect(world.service.Connect(), "test");
    const auto update = [&] {
        world.Run(0.1);
        bo.client.Update(0.1);
        bo.client.Flush();
    };
    update();
    bo.client.JoinRoom("room");
    update();
    int sent = 0;
    const auto send = [&] {
        if (++sent > 20)
            return;
        mal.client.LoadScene("Scene " + std::to_string(sent));
        world.Run(0.1);
        // Each scene gets an object with its number, by which the end of the test can tell whose
        // objects are left.
        mal.CreateOwn({.templateName = "Nest " + std::to_string(sent)});
        world.Run(0.1);
    };
    bo.whileLoading = [&] {
        send();
        send();
    };
    send();
    // Scene 1 is out. Frame 1 loads it while 2 and 3 are sent, frame 2 skips 2 and loads 3, and so
    // on up to 19 in frame 10. One load a frame, though two scenes wait each time.
    for (int frame = 1; frame <= 10; ++frame) {
        update();
        EXPECT_EQ(bo.loads, frame);
    }
    // Scene 20 was sent during frame 10 and is loaded now. No more are sent, so things come to
    // rest.
    update();
    update();
    EXPECT_EQ(bo.client.Room().Scene(), "Scene 20");
    // The nests of earlier scenes have gone with them, including those whose scene Bo never
    // loaded.
    ASSERT_EQ(bo.objects.size(), 1u);
    EXPECT_EQ(bo.objects.begin()->second.created.templateName, "Nest 20");
}

}  // namespace
