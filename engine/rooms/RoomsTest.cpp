/*
 * Plays sessions of several room clients against one another and compares what each client has
 * heard with what it now holds. Most tests build a `LocalWorld`, add peers, make requests through
 * their clients and let time run, since an answer needs time to travel; the offline test drives a
 * single peer without a world. A peer gathers news, calls, states and objects, and `TakeNews` also
 * empties the news, so a later check sees only what came since. Player numbers follow the order of
 * entry and stand as plain numbers in the checks, so moving or adding an entry changes them.
 */
#include "engine/rooms/Person.h"
#include "engine/rooms/testing/Peers.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

// The nicks come in the order of the player numbers, and `ElementsAre` checks that order too: who
// leaves and comes back stands behind those who stayed.
std::vector<std::string> NicksIn(const RoomClient& client) {
    std::vector<std::string> nicks;
    for (const auto& [number, player] : client.Room().Players())
        nicks.push_back(player.nick);
    return nicks;
}

// Keeps only the names, in the order of arrival. Where the sender or the arguments matter, a test
// has to look at the calls themselves.
std::vector<std::string> MethodsOf(const std::vector<RoomCall>& calls) {
    std::vector<std::string> methods;
    for (const RoomCall& call : calls)
        methods.push_back(call.method);
    return methods;
}

TEST(RoomsTest, PlayersComeGoAndFollowEachOtherAsMaster) {
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada");
    // The nick carries an escape character and a line break. Both are gone in what the others see,
    // while the harmless rest of the sequence, `[31m`, stays as text.
    Peer& bo = world.AddInRoom("Bo\x1B[31m\n");
    Peer& cem = world.AddInRoom("Cem");
    EXPECT_THAT(ada.TakeNews(), ElementsAre("Bo[31m came", "Cem came"));
    for (const auto& peer : world.peers) {
        EXPECT_THAT(NicksIn(peer->client), ElementsAre("Ada", "Bo[31m", "Cem"));
        EXPECT_EQ(peer->client.Room().IsMaster(), peer->client.Room().Me().nick == "Ada");
    }

    ada.client.LeaveRoom();
    // Leaving counts at once in the client itself, before any time has run. The news of it comes
    // only with the next update.
    EXPECT_FALSE(ada.client.IsInRoom());
    world.Run(0.1);
    EXPECT_THAT(ada.TakeNews(), ElementsAre("left: Left"));
    // The order matters: Bo hears that Ada is gone before he hears of the new master. Of the
    // players 2 and 3 who remain, 2 takes over.
    EXPECT_THAT(bo.TakeNews(), ElementsAre("Cem came", "Ada went: Left", "new master"));
    EXPECT_TRUE(bo.client.Room().IsMaster());

    // Back again, but no longer the master; numbers are never used twice.
    ada.client.JoinAnyRoom();
    world.Run(0.1);
    EXPECT_EQ(ada.client.Room().Me().number, 4);
    EXPECT_EQ(ada.client.Room().Master(), 2);

    cem.client.RemovePlayer(2);  // not for Cem to do
    // Cem's request has to arrive while he is still in the room. Without this pause it could fail
    // merely because Bo has removed him.
    world.Run(0.1);
    bo.client.RemovePlayer(cem.client.Room().Me().number);
    world.Run(0.1);
    EXPECT_THAT(cem.TakeNews(), ElementsAre("Ada went: Left", "new master", "Ada came", "left: Removed"));
    // A removal ends the stay in the room, not the connection.
    EXPECT_TRUE(cem.client.IsConnected());
    EXPECT_THAT(NicksIn(bo.client), ElementsAre("Bo[31m", "Ada"));
}

TEST(RoomsTest, LobbyShowsRoomsAndSaysWhyNot) {
    LocalWorld world;
    Peer& watcher = world.Add("Watcher");
    Peer& maker = world.Add("Maker");
    Peer& other = world.Add("Other");
    world.Run(0.1);
    watcher.client.WatchRooms();
    // `Secret` is a property but not listed, and `Seed` is listed but no property. The lobby shows
    // only what is both, which leaves `MapTitle`.
    maker.client.CreateRoom(
        "Arena",
        {.maximum = 2, .properties = {{"MapTitle", "Dunes"}, {"Secret", 1}}, .listed = {"MapTitle", "Seed"}});
    // The list of rooms is told less often than what happens inside a room, so checks of the list
    // run for 1.1 seconds where others run for 0.1.
    world.Run(1.1);
    ASSERT_EQ(watcher.client.Rooms().size(), 1u);
    const ListedRoom listed = watcher.client.Rooms()[0];
    EXPECT_EQ(listed.name, "Arena");
    EXPECT_EQ(listed.players, 1);
    EXPECT_EQ(listed.maximum, 2);
    EXPECT_EQ(listed.properties, (ValueTable{{"MapTitle", "Dunes"}}));

    // Time runs before the news is taken, so the answer to the request just made is in it. As the
    // news is emptied, each check sees one answer only.
    const auto newsOf = [&](Peer& peer) {
        world.Run(0.1);
        return peer.TakeNews();
    };
    // Called only to throw away the news of connecting, which would spoil the exact comparison
    // below.
    newsOf(other);
    other.client.CreateRoom("Arena");
    EXPECT_THAT(newsOf(other), ElementsAre("refused: NameTaken"));
    other.client.JoinRoom("Nowhere");
    EXPECT_THAT(newsOf(other), ElementsAre("refused: NoSuchRoom"));
    // The arguments are the maximum, whether the room is open, and whether it is visible.
    maker.client.ChangeRoom(2, false, true);
    world.Run(0.1);
    // The small letter is intended: names of rooms are compared without regard to case. A lookup
    // that minded it would answer `NoSuchRoom` instead of `Closed`.
    other.client.JoinRoom("arena");
    EXPECT_THAT(newsOf(other), ElementsAre("refused: Closed"));
    // Open again, but with a maximum of 1 and the maker inside, so there is no place left.
    maker.client.ChangeRoom(1, true, true);
    world.Run(0.1);
    other.client.JoinRoom("Arena");
    EXPECT_THAT(newsOf(other), ElementsAre("refused: Full"));
    // The same full room gives another answer here: who names no room learns only that none can be
    // entered.
    other.client.JoinAnyRoom();
    EXPECT_THAT(newsOf(other), ElementsAre("refused: NoneOpen"));

    // Hidden rooms can be entered by those who know the name.
    maker.client.ChangeRoom(0, true, false);
    world.Run(1.1);
    EXPECT_THAT(watcher.client.Rooms(), IsEmpty());
    other.client.JoinAnyRoom();
    EXPECT_THAT(newsOf(other), ElementsAre("refused: NoneOpen"));
    // The maximum is 0 by now, which lets a second player in where 1 kept him out.
    other.client.JoinRoom("Arena");
    EXPECT_THAT(newsOf(other), ElementsAre("entered"));

    // A room that needs no name gets one, and is gone with its last player.
    other.client.LeaveRoom();
    other.client.CreateRoom("");
    world.Run(1.1);
    // The maker's room still exists but is hidden, so the single entry must be the new one.
    ASSERT_EQ(watcher.client.Rooms().size(), 1u);
    EXPECT_EQ(watcher.client.Rooms()[0].name, other.client.Room().Name());
    other.client.Disconnect();
    world.Run(1.1);
    EXPECT_THAT(watcher.client.Rooms(), IsEmpty());

    // Another game or version lives in a world of its own.
    maker.client.ChangeRoom(0, true, true);
    // Arena is open and visible again, so nothing but the other game's name can keep it from this
    // client.
    other.client.Connect(world.NewLink(), "another");
    world.Run(1.1);
    other.client.WatchRooms();
    other.client.JoinRoom("Arena");
    world.Run(0.1);
    EXPECT_THAT(other.client.Rooms(), IsEmpty());
    EXPECT_THAT(other.news, Contains("refused: NoSuchRoom"));
}

TEST(RoomsTest, PropertiesKeepTheirTypesAndAgreeEverywhere) {
    LocalWorld world({.delay = 0.05f});
    Peer& ada = world.Add("Ada");
    // What is set before a room is entered comes along.
    ada.client.SetMyProperties({{"Avatar", "Scorpio"}, {"Old", 1}});
    world.Run(0.3);
    ada.client.CreateRoom("room");
    // Changes are merged into what is there: an empty `Value` takes `Old` away, `Color` is added,
    // and `Avatar` stays though it isn't mentioned. This is sent before the answer to `CreateRoom`
    // can have come.
    ada.client.SetMyProperties({{"Old", Value()}, {"Color", ValueList{1.0f, 0.5f, 0.0f}}});
    world.Run(0.3);
    Peer& bo = world.AddInRoom("Bo");
    const ValueTable mine{{"Avatar", "Scorpio"}, {"Color", ValueList{1.0f, 0.5f, 0.0f}}};
    EXPECT_EQ(ada.client.Room().Me().properties, mine);
    EXPECT_EQ(bo.client.Room().FindPlayer(1)->properties, mine);

    ada.TakeNews();
    // 3 and 3.0f are different values, so the comparisons below fail if a number loses its type on
    // the way. The nested table has to survive as well.
    const ValueTable changes{{"Points", 3}, {"Time", 3.0f}, {"Nested", ValueTable{{"a", true}}}};
    ada.client.SetRoomProperties(changes);
    // The writer reads its own change at once, before any time has run.
    EXPECT_EQ(ada.client.Room().Options().properties, changes);
    world.Run(0.3);
    EXPECT_EQ(bo.client.Room().Options().properties, changes);
    // The 0 in front is the room itself; a player's change would show the player's number.
    EXPECT_THAT(bo.news, ElementsAre("0.Nested", "0.Points", "0.Time"));
    EXPECT_THAT(ada.news, ElementsAre("0.Nested", "0.Points", "0.Time"));

    // Written by both at the same time: each reads its own until one has won everywhere.
    ada.client.SetRoomProperties({{"Points", 10}});
    // Ada's 10 is 0.02 seconds ahead of Bo's 20. With about 0.05 seconds for each way, it reaches
    // Bo after some 0.1 seconds, while his own 20 is confirmed only after some 0.12.
    world.Run(0.02);
    bo.client.SetRoomProperties({{"Points", 20}});
    // Looks after every frame, since a client that simply took over what arrives would show 10 for
    // a moment and be right again at the end.
    for (int i = 0; i < 30; ++i) {
        world.Run(World::FrameTime);
        EXPECT_EQ(bo.client.Room().Options().properties.at("Points"), Value(20));
    }
    EXPECT_EQ(ada.client.Room().Options().properties.at("Points"), Value(20));

    // The master writes those of others; others do not.
    ada.client.SetPlayerProperties(2, {{"Team", 1}});
    bo.client.SetPlayerProperties(1, {{"Team", 1}});
    bo.client.SetNick("Bodo");
    world.Run(0.3);
    EXPECT_EQ(bo.client.Room().Me().properties, (ValueTable{{"Team", 1}}));
    EXPECT_EQ(ada.client.Room().Me().properties, mine);
    EXPECT_THAT(NicksIn(ada.client), ElementsAre("Ada", "Bodo"));
    // The nick is taken, so Bo gets a number behind it, and both clients must agree on the result.
    bo.client.SetNick("Ada");
    world.Run(0.3);
    for (const Peer* peer : {&ada, &bo})
        EXPECT_THAT(NicksIn(peer->client), ElementsAre("Ada", "Ada 2"));

    // Too large a change throws in the caller, and the next check makes sure that nothing of it
    // has been kept in the client.
    EXPECT_THROW(ada.client.SetRoomProperties({{"Map", std::string(100'000, 'x')}}), std::length_error);
    EXPECT_FALSE(ada.client.Room().Options().properties.contains("Map"));
}

TEST(RoomsTest, CallsCarryWhatTheirSenderWas) {
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada");
    Peer& bo = world.AddInRoom("Bo");
    // Nobody creates this view, so it has no player as its owner, and the master counts as the
    // owner in its calls. The tank is Bo's, and there the master is not.
    const int gate = 200;
    const int tank = bo.CreateOwn({.templateName = "Tank"});
    world.Run(0.1);

    bo.client.CallOthers(gate, "Open", {1, "wide"}, RoomClient::Keep::ForLaterPlayers);
    bo.client.CallOthers(tank, "Fire", {}, RoomClient::Keep::ForLaterPlayers);
    world.Run(0.1);
    ada.client.CallOthers(tank, "Fire", {}, RoomClient::Keep::ForLaterPlayers);
    // The only one of these calls that isn't kept: Bo hears it, but Cem, who comes later, does
    // not.
    ada.client.CallOthers(gate, "Close", {});
    ada.client.CallOthers(gate, "Lock", {}, RoomClient::Keep::ForLaterPlayers);
    world.Run(0.1);
    Peer& cem = world.AddInRoom("Cem");

    struct Expected {
        const char* method;
        int sender;
        bool isMaster, isOwner;
    };
    // An `ASSERT` leaves only this lambda, not the test. It has to come before the loop, which
    // would otherwise read past the end of a shorter list of calls.
    const auto check = [](const Peer& peer, const std::vector<Expected>& expected) {
        ASSERT_EQ(peer.calls.size(), expected.size()) << peer.client.Room().Me().nick;
        for (std::size_t i = 0; i < expected.size(); ++i) {
            EXPECT_EQ(peer.calls[i].method, expected[i].method);
            EXPECT_EQ(peer.calls[i].sender.player, expected[i].sender) << i;
            EXPECT_EQ(peer.calls[i].sender.isMaster, expected[i].isMaster) << i;
            EXPECT_EQ(peer.calls[i].sender.isOwner, expected[i].isOwner) << i;
        }
    };
    check(ada, {{"Open", 2, false, false}, {"Fire", 2, false, true}});
    check(bo, {{"Fire", 1, true, false}, {"Close", 1, true, true}, {"Lock", 1, true, true}});
    // Cem hears the kept calls in the order in which they were made, and each still says what its
    // sender was, though he wasn't there.
    check(cem, {{"Open", 2, false, false},
                {"Fire", 2, false, true},
                {"Fire", 1, true, false},
                {"Lock", 1, true, true}});
    EXPECT_EQ(cem.calls[0].arguments, (ValueList{1, "wide"}));

    for (const auto& peer : world.peers)
        peer->calls.clear();
    // Ada is the master herself, so unlike `CallOthers` this comes back to its caller.
    ada.client.CallMaster(gate, "ToMyself", {});
    cem.client.CallMaster(gate, "ToMaster", {});
    cem.client.CallPlayer(2, gate, "ToBo", {});
    // No player has the number 99. The call must vanish rather than reach somebody else, which the
    // three checks below would show.
    cem.client.CallPlayer(99, gate, "ToNobody", {});
    world.Run(0.1);
    EXPECT_THAT(MethodsOf(ada.calls), ElementsAre("ToMyself", "ToMaster"));
    EXPECT_THAT(MethodsOf(bo.calls), ElementsAre("ToBo"));
    EXPECT_THAT(cem.calls, IsEmpty());
}

TEST(RoomsTest, ObjectsGoOrStayWhenTheirOwnerLeaves) {
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada");
    Peer& bo = world.AddInRoom("Bo");
    // An object with three views takes three numbers in a row. `CreateOwn` returns the first, and
    // `Views` lists the object under that one alone.
    const int avatar = ada.CreateOwn({.views = 3, .templateName = "Avatar"});
    const int turret = ada.CreateOwn({.templateName = "Turret", .outlivesOwner = true});
    const int nest = ada.Create({.templateName = "Nest"}, ValueList{});
    const int gun = bo.CreateOwn({.templateName = "Gun", .isFree = true});
    const int handle = 40'000, lever = 200, spare = 201;
    world.Run(0.1);
    EXPECT_THAT(bo.Views(), UnorderedElementsAre(avatar, turret, nest, gun));
    // An object without data and one with an empty list are told apart, as the turret and the nest
    // show.
    EXPECT_FALSE(bo.objects[turret].data);
    EXPECT_EQ(bo.objects[nest].data, ValueList{});

    // Taking works at once, and only where it may.
    EXPECT_TRUE(ada.client.SetOwner(gun, 1));
    EXPECT_TRUE(ada.client.SetOwner(handle, 1));
    EXPECT_TRUE(ada.client.Room().IsMine(gun));
    // The turret is Ada's and not free, the lever is nobody's and Bo isn't the master, so both are
    // refused in his own client.
    EXPECT_FALSE(bo.client.SetOwner(turret, 2));
    EXPECT_FALSE(bo.client.SetOwner(lever, 2));
    EXPECT_FALSE(bo.client.Destroy(turret));
    EXPECT_TRUE(ada.client.Destroy(spare));
    // Gives away only the middle view, so one object now has views of two owners. Cem must learn
    // this view by view, and the whole object still goes when Ada leaves.
    EXPECT_TRUE(ada.client.SetOwner(avatar + 1, 2));
    world.Run(0.1);
    EXPECT_EQ(bo.client.Room().OwnerOf(gun), 1);
    EXPECT_EQ(bo.client.Room().OwnerOf(handle), 1);

    Peer& cem = world.AddInRoom("Cem");
    for (const int view : {avatar, avatar + 1, avatar + 2, turret, nest, gun, handle, lever})
        EXPECT_EQ(cem.client.Room().OwnerOf(view), bo.client.Room().OwnerOf(view)) << view;
    EXPECT_FALSE(cem.client.SetOwner(spare, 3)) << "it was destroyed before";
    const int ball = bo.CreateOwn({.templateName = "Ball", .isFree = true});
    world.Run(0.1);
    EXPECT_TRUE(cem.client.SetOwner(ball, 3));
    EXPECT_FALSE(cem.client.Destroy(ball)) << "it is for all to take, but not to end";
    // Given back, so that Bo is the owner again when he destroys it.
    EXPECT_TRUE(cem.client.SetOwner(ball, 2));
    world.Run(0.1);
    bo.Destroy(ball);
    world.Run(0.1);
    EXPECT_FALSE(cem.objects.contains(ball));

    // Both calls are kept, but the avatar goes with Ada and takes its call along. Dora therefore
    // hears only `Upgrade`.
    ada.client.CallOthers(turret, "Upgrade", {}, RoomClient::Keep::ForLaterPlayers);
    ada.client.CallOthers(avatar, "Jump", {}, RoomClient::Keep::ForLaterPlayers);
    ada.client.Disconnect();
    world.Run(0.1);
    Peer& dora = world.AddInRoom("Dora");
    for (const Peer* peer : {&bo, &cem, &dora}) {
        // The gun was free, but its owner at the end was Ada.
        EXPECT_THAT(peer->Views(), UnorderedElementsAre(turret, nest)) << peer->client.Room().Me().nick;
        EXPECT_EQ(peer->client.Room().OwnerOf(turret), 0);
        EXPECT_EQ(peer->client.Room().OwnerOf(handle), 0);
        // What belongs to the room counts as the master's own, and since Ada left that is Bo.
        EXPECT_EQ(peer->client.Room().IsMine(turret), peer == &bo);
    }
    EXPECT_THAT(MethodsOf(dora.calls), ElementsAre("Upgrade"));
}

TEST(RoomsTest, WhoTakesAnObjectLastHasIt) {
    LocalWorld world({.delay = 0.05f});
    Peer& ada = world.AddInRoom("Ada");
    Peer& bo = world.AddInRoom("Bo");
    const int gun = ada.Create({.templateName = "Gun", .isFree = true});
    world.Run(0.3);
    // The same race as with properties: news of Ada's taking reaches Bo after he has taken the gun
    // himself and before his own is confirmed. It must not snatch the gun from him for a few
    // frames.
    ada.client.SetOwner(gun, 1);
    world.Run(0.02);
    bo.client.SetOwner(gun, 2);
    for (int i = 0; i < 30; ++i) {
        EXPECT_TRUE(bo.client.Room().IsMine(gun)) << "frame " << i;
        world.Run(World::FrameTime);
    }
    EXPECT_EQ(ada.client.Room().OwnerOf(gun), 2);
}

TEST(RoomsTest, WhoeverLoadsASceneHearsAllOfItAfterwards) {
    LocalWorld world({.delay = 0.02f});
    Peer& ada = world.AddInRoom("Ada");
    const int old = ada.CreateOwn({.templateName = "Old"});
    // View 7 is one of those that are in every scene: calls to it outlive a change of scene and
    // don't wait for a scene to be ready. Those to `old` and to 300 belong to one scene.
    ada.client.CallOthers(7, "Session", {}, RoomClient::Keep::ForLaterPlayers);
    ada.client.CallOthers(old, "Old", {}, RoomClient::Keep::ForLaterPlayers);
    Peer& bo = world.AddInRoom("Bo");
    bo.calls.clear();
    // From here on Bo reports his scene ready only when the test says so, which gives calls and
    // objects time to pile up.
    bo.loadsAtOnce = false;
    ada.client.LoadScene("Dunes");
    // Of the old scene, though sent after the new one was asked for.
    ada.CreateOwn({.templateName = "Old"});
    ada.client.CallOthers(300, "Old", {});
    world.Run(0.1);
    EXPECT_THAT(ada.Views(), IsEmpty());
    EXPECT_EQ(bo.client.Room().Scene(), "Dunes");
    EXPECT_FALSE(ada.client.Room().FindPlayer(2)->isInScene);

    const int tank = ada.CreateOwn({.templateName = "Tank"});
    ada.client.CallOthers(tank, "Fire", {1});
    ada.client.CallOthers(7, "ShowLoading", {});
    ada.client.CallOthers(tank, "Fire", {2});
    const int gone = ada.CreateOwn({.templateName = "Gone"});
    // Created and destroyed while Bo is still loading, so it must not be among his objects once he
    // has caught up.
    ada.Destroy(gone);
    ada.client.SendState(tank, {1});
    world.Run(0.1);
    EXPECT_THAT(MethodsOf(bo.calls), ElementsAre("ShowLoading"));
    EXPECT_THAT(bo.Views(), IsEmpty());
    bo.client.SceneIsReady();
    world.Run(0.1);
    // What has waited comes in its old order, and `ShowLoading`, which was let through before,
    // isn't repeated.
    EXPECT_THAT(MethodsOf(bo.calls), ElementsAre("ShowLoading", "Fire", "Fire"));
    EXPECT_THAT(bo.Views(), ElementsAre(tank));
    EXPECT_TRUE(ada.client.Room().FindPlayer(2)->isInScene);

    // Ready in the middle of what arrives: the rest must not overtake what has waited.
    ada.client.LoadScene("Tutorial");
    world.Run(0.1);
    bo.calls.clear();
    ada.client.CallOthers(300, "First", {});
    // Bo becomes ready while this call is being handled. `First` has been waiting, and `Second` is
    // right behind; if it were handed over directly it would come before `First`.
    ada.client.CallOthers(7, "BeReady", {});
    ada.client.CallOthers(300, "Second", {});
    world.Run(0.1);
    EXPECT_THAT(MethodsOf(bo.calls), ElementsAre("BeReady", "First", "Second"));
    const int drone = ada.CreateOwn({.templateName = "Drone"});

    Peer& cem = world.AddInRoom("Cem");
    EXPECT_EQ(cem.client.Room().Scene(), "Tutorial");
    // `Session` has outlived two changes of scene. The kept `Old` call and the tank went with
    // their scenes.
    EXPECT_THAT(MethodsOf(cem.calls), ElementsAre("Session"));
    EXPECT_THAT(cem.Views(), ElementsAre(drone));
}

TEST(RoomsTest, StatesComeInOrderFromTheirOwnerOnly) {
    LocalWorld world({.delay = 0.1f, .jitter = 0.1f, .loss = 0.05f});
    Peer& ada = world.AddInRoom("Ada");
    Peer& bo = world.AddInRoom("Bo");
    const int tank = ada.CreateOwn({.templateName = "Tank", .isFree = true});
    world.Run(10);  // until the clocks agree
    EXPECT_NEAR(ada.client.Time(), bo.client.Time(), 0.05);
    // The bounds of 0.2 and 0.4 seconds are twice the delay, without the jitter and with all of
    // it.
    EXPECT_NEAR(ada.client.RoundTrip(), 0.3, 0.1);

    int sent = 0;
    world.everyFrame = [&] {
        ada.client.SendState(tank, {++sent, Vector3{1, 2, 3}});
        // Bo doesn't own the tank, so his states must reach nobody, even though the tank is free
        // to take.
        bo.client.SendState(tank, {-1});
    };
    world.Run(5);
    // Sending stops here, and the second that follows lets what is still on its way arrive.
    world.everyFrame = [] {};
    world.Run(1);
    EXPECT_THAT(ada.states, IsEmpty());
    EXPECT_GT(bo.states.size(), 100u);
    EXPECT_LT(bo.states.size(), 300u);
    for (std::size_t i = 1; i < bo.states.size(); ++i) {
        const int number = std::get<int>(bo.states[i].values[0]),
                  before = std::get<int>(bo.states[i - 1].values[0]);
        // Numbers may be missing, since states can be lost, but none may come twice or after a
        // newer one.
        ASSERT_GT(number, before);
        // The time must be that of sending: if 10 follows 7, three frames lie between them. Times
        // of arrival would miss this narrow tolerance because of the jitter.
        EXPECT_NEAR(bo.states[i].time - bo.states[i - 1].time, (number - before) * World::FrameTime, 0.004);
    }
}

TEST(RoomsTest, VoiceReachesItsGroup) {
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada");
    Peer& bo = world.AddInRoom("Bo");
    Peer& cem = world.AddInRoom("Cem");
    bo.client.HearGroups({2});
    cem.TakeNews();
    bo.TakeNews();
    // The wish to hear group 2 has to arrive before the voices do. Group 0 needs no wish, as Cem
    // shows.
    world.Run(0.1);
    ada.client.SendVoice(0, "all");
    ada.client.SendVoice(2, "team");
    world.Run(0.1);
    EXPECT_THAT(bo.news, ElementsAre("voice of 1: all", "voice of 1: team"));
    EXPECT_THAT(cem.news, ElementsAre("voice of 1: all"));
}

TEST(RoomsTest, OfflineIsARoomOfOne) {
    Peer ada("Ada");
    ada.client.SetMyProperties({{"Team", 1}});
    ada.client.PlayOffline({.properties = {{"MapUID", "x"}}});
    EXPECT_TRUE(ada.client.IsConnected());
    EXPECT_TRUE(ada.client.Room().IsMaster());
    EXPECT_FALSE(ada.client.IsOnline());
    EXPECT_EQ(ada.client.Room().Me().number, 1);
    EXPECT_EQ(ada.client.Room().Me().properties.at("Team"), Value(1));
    EXPECT_EQ(ada.client.Room().Options().properties.at("MapUID"), Value("x"));
    // The room is there at once, but its news waits for an update, as it does online.
    EXPECT_THAT(ada.news, IsEmpty());
    ada.client.Update(0.01);
    EXPECT_THAT(ada.TakeNews(), ElementsAre("connected", "entered"));

    EXPECT_GT(ada.Create({.templateName = "Nest"}), 0);
    ada.client.LoadScene("Dunes");
    ada.client.CallMaster(5, "Ready", {});
    ada.client.Update(0.01);
    ada.client.Update(0.01);
    EXPECT_THAT(ada.news, ElementsAre("scene Dunes"));
    EXPECT_THAT(MethodsOf(ada.calls), ElementsAre("Ready"));
    EXPECT_THAT(ada.Views(), IsEmpty());

    ada.client.Disconnect();
    EXPECT_FALSE(ada.client.IsConnected());
    ada.client.SetRoomProperties({{"a", 1}});
    // Without a room, changing properties does nothing harmful here, and 0 instead of a view
    // number says that no object was created.
    EXPECT_EQ(ada.Create({.templateName = "Nest"}), 0);
}

TEST(RoomsTest, WhoWasCutOffComesBack) {
    LocalWorld world({.delay = 0.05f});
    Peer& ada = world.AddInRoom("Ada");
    Peer& bo = world.Add("Bo");
    world.Run(0.3);
    bo.client.JoinRoom("room");
    world.Run(0.3);
    bo.client.SetMyProperties({{"Score", 5}});
    bo.CreateOwn({.templateName = "Avatar"});
    world.Run(0.3);
    ada.client.ChangeRoom(2, false, true);
    ada.TakeNews();
    world.Cut(bo);
    // Nobody says goodbye when a link is cut. Both sides must notice the silence by themselves,
    // and ten seconds are enough for that.
    world.Run(10);
    EXPECT_THAT(ada.TakeNews(), ElementsAre("Bo went: Lost"));
    EXPECT_THAT(bo.news, Contains("disconnected: Lost"));
    EXPECT_THAT(ada.Views(), IsEmpty());

    // The room is closed by now, but not for Bo.
    Peer& stranger = world.Add("Stranger");
    world.Run(0.3);
    stranger.client.JoinRoom("room");
    ASSERT_TRUE(bo.client.CanReturn());
    bo.client.Connect(world.NewLink(), "test");
    world.Run(0.3);
    bo.client.ReturnToRoom();
    world.Run(0.3);
    EXPECT_THAT(stranger.news, Contains("refused: Closed"));
    EXPECT_THAT(NicksIn(ada.client), ElementsAre("Ada", "Bo"));
    // Bo has a new number, 3, as the refused stranger was given none, but his score is still
    // there.
    EXPECT_EQ(ada.client.Room().FindPlayer(3)->properties.at("Score"), Value(5));
    EXPECT_FALSE(bo.client.CanReturn());
}

TEST(RoomsTest, WhoHasLeftIsKnownByItsPass) {
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada", {.maximum = 3});
    // Claims to be person 1, which is Ada. The claim must have no effect: the numbers returned are
    // given by the room, and the pass alone decides who is known again.
    const auto enter = [&](Peer& peer, const std::string& pass) {
        peer.client.SetMyProperties({{PassProperty, pass}, {PersonProperty, 1}});
        EXPECT_TRUE(world.Await([&] { return peer.client.IsConnected(); }));
        peer.client.JoinRoom("room");
        world.Run(0.3);
        return PersonOf(peer.client.Room().Me());
    };
    Peer& bo = world.Add("Bo");
    EXPECT_EQ(enter(bo, "secret"), 2);
    Peer& twin = world.Add("Bo");
    EXPECT_EQ(enter(twin, "secret"), 3) << "two copies of a game are two players";
    twin.client.LeaveRoom();
    bo.client.LeaveRoom();
    world.Run(0.3);
    EXPECT_EQ(enter(twin, "guess"), 4);
    // Bo is now player 5, after Ada, himself, and two entries of his twin, but still person 2, the
    // number of his first visit.
    EXPECT_EQ(enter(bo, "secret"), 2);
    const RoomPlayer& seen = *ada.client.Room().FindPlayer(5);
    EXPECT_EQ(PersonOf(seen), 2);
    // Others see who somebody is, but never the pass that proves it.
    EXPECT_FALSE(seen.properties.contains(PassProperty));

    // The game has crashed and is there again before its old connection is missed, which fills the room.
    world.Cut(bo);
    world.Run(4);
    // Ada, the twin and Bo's dead connection fill all three places. The pass lets the newcomer
    // take over the dead one instead of being refused.
    EXPECT_EQ(enter(world.Add("Bo"), "secret"), 2);
    EXPECT_THAT(NicksIn(ada.client), ElementsAre("Ada", "Bo 2", "Bo"));
}

TEST(RoomsTest, NobodyTakesThePlaceOfWhoIsCutOffAndSoonBack) {
    LocalWorld world;
    Peer& ada = world.AddInRoom("Ada", {.maximum = 2});
    const auto enters = [&](Peer& peer, const std::string& pass) {
        peer.client.SetMyProperties({{PassProperty, pass}});
        EXPECT_TRUE(world.Await([&] { return peer.client.IsConnected(); }));
        peer.client.JoinRoom("room");
        world.Run(0.3);
        return peer.client.IsInRoom();
    };
    Peer& bo = world.Add("Bo");
    ASSERT_TRUE(enters(bo, "secret"));
    // Longer than a minute, so this isn't one of the visits that `GuestLimits` counts as short.
    world.Run(61);
    world.Cut(bo);
    world.Run(20);
    EXPECT_THAT(NicksIn(ada.client), ElementsAre("Ada"));
    Peer& stranger = world.Add("Cy");
    // Only Ada is listed, yet with the place kept for Bo both are taken.
    EXPECT_FALSE(enters(stranger, "other"));
    EXPECT_THAT(stranger.news, Contains("refused: Full"));

    Peer& back = world.Add("Bo");
    ASSERT_TRUE(enters(back, "secret"));
    world.Run(61);
    world.Cut(back);
    // After 20 seconds the place was still kept; after 110 it must be free, even for a stranger.
    world.Run(110);
    EXPECT_TRUE(enters(stranger, "other")) << "the place is not kept for ever";
}

}  // namespace
