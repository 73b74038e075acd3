/*
 * Plays short stories with several games in one test and checks what each player sees at the end.
 * A story starts with HostInYard, which makes Ann the master in the scene "Yard"; others then join
 * and are numbered in that order, so Bob is 2 and Cat is 3. Do runs code as one game, and Await
 * lets time pass until a condition holds there. Yard brings the views 100 and 101, while view 1 is
 * there in all scenes.
 */
#include <numeric>

#include "engine/network/SceneGate.h"
#include "engine/network/testing/Probe.h"

using testing::ElementsAre;

namespace {

enum class Path { Perfect, Stormy, Udp };

/// Every story runs in the process, there once more with delay and loss, and over the loopback.
class Story : public testing::TestWithParam<Path> {
protected:
    // Perfect and Stormy share the line within the process and differ only in the weather set
    // below.
    Story() : peers(GetParam() == Path::Udp ? TestPeers::Line::Udp : TestPeers::Line::InProcess) {
        if (GetParam() == Path::Stormy)
            peers.Weather() = {.delay = 0.1f, .jitter = 0.03f, .loss = 0.05f};
    }

    // A failed assertion leaves only this function; the story itself goes on and may fail again
    // further down.
    void Await(TestGame& game, const std::function<bool()>& condition) {
        ASSERT_TRUE(peers.RunUntil(game, condition));
    }
    // Returns only when the scene is in place, so whoever is added afterwards joins a room that is
    // already in Yard.
    TestGame& HostInYard() {
        TestGame& host = peers.AddInRoom("Ann");
        host.Do([] {
            EXPECT_TRUE(network->LoadScene("Yard"));
            EXPECT_TRUE(network->IsLoadingScene());
        });
        Await(host, [] { return !network->IsLoadingScene() && ProbeOf(101); });
        return host;
    }

    ProbedPeers peers;
};

INSTANTIATE_TEST_SUITE_P(On, Story, testing::Values(Path::Perfect, Path::Stormy, Path::Udp),
                         [](const auto& info) { return std::string(NameOf(info.param)); });

TEST_P(Story, AnObjectComesWithItsOwnerDataAndPlaceBeforeAnyCall) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    // The avatar has more than one view: the gun is the next one, so its id is one higher.
    const int avatar = CreateIn(bob, "Avatar", OwnedBy::Me, {"red", 7});
    bob.Do([&] {
        const Ref<Probe> gun = ProbeOf(avatar + 1);
        // Called in the same frame as the creation. This is the hard case, as the call must not
        // overtake the object.
        gun->Call(To::All, &Probe::Say, "bang");
        EXPECT_THAT(gun->notes, ElementsAre("bang from 2"));
        EXPECT_TRUE(gun->IsMine());
    });
    Await(ann, [&] { return ProbeOf(avatar + 1) && !ProbeOf(avatar + 1)->notes.empty(); });
    ann.Do([&] {
        const Ref<Probe> gun = ProbeOf(avatar + 1);
        // Bob is player 2 and sent two values, the first of them "red". The last entry shows that
        // the first frame on Ann's side came before the call.
        EXPECT_THAT(gun->hooks, ElementsAre("created by 2 with 2", "red", "first frame after 0 calls"));
        EXPECT_THAT(gun->notes, ElementsAre("bang from 2"));
        EXPECT_FALSE(gun->IsMine());
        EXPECT_EQ(gun->transform.Position(), Vector3(1, 2, 3));
        EXPECT_EQ(gun->object.sharedNumber, avatar + 1);
    });
}

TEST_P(Story, WhoRestsInAPausedGameStaysInTheRoom) {
    // The other lines run on simulated time, but this one would really need the 90 seconds.
    if (GetParam() == Path::Udp)
        GTEST_SKIP() << "It would take as long as it says.";
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    // With the game clock stopped and few frames, the connection has to be kept alive by something
    // that depends on neither.
    for (TestGame* game : {&ann, &bob})
        game->Do([] { Game::Current()->clock.scale = 0; });
    peers.SetFrameRate(bob, 2);
    peers.Run(90);
    // With a limit of 0 nothing can still recover: Bob must be in the room already.
    EXPECT_TRUE(peers.RunUntil(bob, [] { return network->Client().IsInRoom(); }, 0));
    EXPECT_TRUE(peers.RunUntil(ann, [] { return network->Room().Players().size() == 2; }, 0));
}

TEST_P(Story, CallsReachTheirReceiversAndNobodyElse) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    TestGame& cat = peers.AddInRoom("Cat");
    bob.Do([] {
        const Ref<Probe> hidden = ProbeOf(100);
        hidden->Call(To::Others, &Probe::Count, 1);
        hidden->Call(To::Master, &Probe::Count, 2);
        hidden->Call(Receivers::Player(3), &Probe::Count, 3);
        hidden->Call(Receivers::Player(2), &Probe::Count, 4);
        // No player has the number 0; the expectations below show that such a call ends up with
        // the master.
        hidden->Call(Receivers::Player(0), &Probe::Count, 5);
        hidden->Call(To::OthersBuffered, &Probe::Count, 6);
        hidden->Call(To::All, &Probe::Count, 9);
    });
    const auto expect = [&](TestGame& game, std::vector<int> numbers) {
        // Waits only for the count and then compares the whole list, so a call that strayed here
        // makes the order or the numbers differ.
        Await(game, [&] { return ProbeOf(100)->numbers.size() >= numbers.size(); });
        game.Do([&] { EXPECT_EQ(ProbeOf(100)->numbers, numbers); });
    };
    // Ann as the master gets the call to others, the one to the master, the one to player 0, the
    // buffered one and the one to all.
    expect(ann, {1, 2, 5, 6, 9});
    expect(bob, {4, 9});
    expect(cat, {1, 3, 6, 9});
    // Dan comes after the calls were made, so only the buffered 6 is left for him.
    expect(peers.AddInRoom("Dan"), {6});
}

TEST_P(Story, PlayersAndObjectsTravelAsArguments) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    const int tank = CreateIn(bob, "Tank");
    bob.Do([&] { ProbeOf(101)->Call(To::All, &Probe::Point, network->Player(2), ProbeOf(tank)->object); });
    Await(ann, [] { return bool(ProbeOf(101)->player); });
    ann.Do([&] {
        EXPECT_EQ(ProbeOf(101)->player->number, 2);
        EXPECT_EQ(ProbeOf(101)->target.Get(), &ProbeOf(tank)->object);
    });
    // When the player goes, a reference that a component has kept must become empty.
    peers.Remove(bob);
    Await(ann, [] { return !ProbeOf(101)->player; });
}

TEST_P(Story, TheMasterLeavesAndTheWorldStaysWhole) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    const int avatar = CreateIn(ann, "Avatar");
    const int tank = CreateIn(ann, "Tank");
    const int ball = CreateIn(ann, "Ball", OwnedBy::Room);
    Await(bob, [&] { return bool(ProbeOf(ball)); });
    int changes = 0;
    bob.Do([&] {
        // Bob is neither the owner nor the master yet, so both requests are turned down at once.
        EXPECT_FALSE(network->Destroy(ProbeOf(avatar)->object));
        EXPECT_FALSE(network->LoadScene("Menu"));
        NetworkView::Find(tank)->OwnerChanged.Listen([&] { ++changes; });
    });

    peers.Remove(ann);
    Await(bob, [] { return network->Room().IsMaster(); });
    // The avatar goes with Ann, while the tank outlives its owner and the ball belonged to the
    // room from the start.
    EXPECT_THAT(ViewsIn(bob), ElementsAre(1, 100, 101, tank, ball));
    // The tank must pass straight to the new master, with no owner in between.
    EXPECT_EQ(changes, 1);
    bob.Do([&] {
        EXPECT_TRUE(ProbeOf(tank)->IsMine() && ProbeOf(101)->IsMine());
        // Proves that Bob really owns it now: his change has to reach Cat, who joins later.
        ProbeOf(tank)->level = 5;
    });
    TestGame& cat = peers.AddInRoom("Cat");
    Await(cat, [&] { return ProbeOf(tank) && ProbeOf(tank)->level == 5; });
    EXPECT_EQ(ViewsIn(cat), ViewsIn(bob));
}

TEST_P(Story, AJoinerInHeavyTrafficMissesNothingAndGetsNothingTwice) {
    TestGame& ann = HostInYard();
    // The end of a scene object has to be kept for joiners too, or Bob would find 100 in his fresh
    // copy of Yard.
    ann.Do([] { EXPECT_TRUE(network->Destroy(ProbeOf(100)->object)); });
    TestGame& bob = peers.Add();
    bob.Do([] { network->Connect({}, "test"); });
    Await(bob, [] { return network->Client().IsConnected(); });

    std::vector<int> numbers(150);
    std::iota(numbers.begin(), numbers.end(), 0);
    for (const int number : numbers) {
        // The calls 0 to 49 come before Bob asks to join, so he gets them from what the room has
        // kept; later ones may arrive while he is still joining.
        if (number == 50)
            bob.Do([] { network->Client().JoinRoom("room"); });
        const int tank = CreateIn(ann, "Tank");
        ann.Do([&] {
            ProbeOf(tank)->Call(To::AllBuffered, &Probe::Count, number);
            // Every third tank, 50 of the 150, is gone again at once. Its buffered call must
            // vanish with it and not reach Bob without a receiver.
            if (number % 3 == 0)
                network->Destroy(ProbeOf(tank)->object);
            ProbeOf(101)->Call(To::AllBuffered, &Probe::Count, number);
        });
        peers.Run(1 / 90.0f);
    }
    Await(bob, [&] { return ProbeOf(101) && ProbeOf(101)->numbers.size() >= numbers.size(); });
    EXPECT_EQ(ViewsIn(bob), ViewsIn(ann));
    bob.Do([&] {
        // Equal lists rule out gaps, doubles and a changed order in one go.
        EXPECT_EQ(ProbeOf(101)->numbers, numbers);
        for (const Ref<Probe>& probe : FindAll<Probe>()) {
            EXPECT_EQ(probe->hooks.back(), "first frame after 0 calls");
            // Each tank that is left was called once; a second entry would mean that a call came
            // both from the kept ones and live.
            EXPECT_TRUE(IsFromScene(probe->object.sharedNumber) || probe->numbers.size() == 1);
        }
    });
}

TEST_P(Story, EverybodyFollowsTheMasterIntoAScene) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    const int tank = CreateIn(bob, "Tank");
    // Persisting keeps an object through a change of scene in the engine, but the room's change
    // has to end it all the same.
    bob.Do([&] { ProbeOf(tank)->object.Persist(); });
    ann.Do([] {
        ProbeOf(101)->Call(To::AllBuffered, &Probe::Count, 1);
        // Two requests in a row: Ann counts as loading until both have been announced, so the
        // Await below can't end in Menu.
        network->LoadScene("Menu");
        network->LoadScene("Yard");
    });
    Await(ann, [] { return !network->IsLoadingScene(); });
    ann.Do([] { ProbeOf(101)->Call(To::AllBuffered, &Probe::Count, 2); });

    // Cat joins while the list is built, after both calls. Getting only 2 shows that the kept call
    // to the old 101 was dropped with its scene.
    for (TestGame* game : {&ann, &bob, &peers.AddInRoom("Cat")}) {
        Await(*game, [] { return ProbeOf(101) && ProbeOf(101)->numbers == std::vector{2}; });
        EXPECT_THAT(ViewsIn(*game), ElementsAre(1, 100, 101));
    }
}

TEST_P(Story, WhatASceneDoesOnItsWayOutDoesNotReachTheNext) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    ann.Do([] {
        // The listener runs during the farewell, when the old scene is still there. Its 100 and
        // 101 have the same ids as those of the Yard to come.
        network->SceneChanged.Listen([] {
            ProbeOf(101)->Call(To::AllBuffered, &Probe::Count, 1);
            NetworkView::Find(101)->SetOwner(2);
            network->Destroy(ProbeOf(100)->object);
            // View 1 is in every scene, so this call is let through even now. It is made last,
            // which makes it the sign that anything wrongly sent before would have arrived.
            ProbeOf(1)->Call(To::AllBuffered, &Probe::Count, 2);
        });
        network->LoadScene("Yard");
    });
    Await(bob, [] { return !ProbeOf(1)->numbers.empty(); });
    EXPECT_THAT(ViewsIn(bob), ElementsAre(1, 100, 101));
    bob.Do([] {
        EXPECT_TRUE(ProbeOf(101)->numbers.empty());
        EXPECT_FALSE(ProbeOf(101)->IsMine());
    });
}

TEST_P(Story, WhoWaitsAtTheGateOfASceneDoesNothingInIt) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    bool isOpen = false;
    // Only Bob's gate is closed. The answer is read anew each time, so setting isOpen later is
    // enough to let him in.
    bob.Do([&] { sceneGate->isReady = [&](const std::string&) { return isOpen; }; });
    ann.Do([] { network->LoadScene("Yard"); });
    Await(bob, [] { return network->IsLoadingScene(); });
    Await(ann, [] { return !network->IsLoadingScene(); });
    // Its old scene has the same ids.
    bob.Do([] {
        ProbeOf(101)->Call(To::AllBuffered, &Probe::Count, 1);
        ProbeOf(101)->level = 4;
        network->Create("Tank", {}, {});
        network->Destroy(ProbeOf(100)->object);
    });
    // Gives whatever Bob might have sent time to arrive before Ann is checked.
    peers.Run(1);
    EXPECT_THAT(ViewsIn(ann), ElementsAre(1, 100, 101));
    ann.Do([] { EXPECT_TRUE(ProbeOf(101)->numbers.empty() && ProbeOf(101)->level == 0); });

    isOpen = true;
    Await(bob, [] { return !network->IsLoadingScene(); });
    // The tank he made while waiting is gone, and the 100 he destroyed is there again, as both
    // belonged to the old scene.
    EXPECT_THAT(ViewsIn(bob), ElementsAre(1, 100, 101));
    bob.Do([] { ProbeOf(101)->Call(To::All, &Probe::Count, 2); });
    Await(ann, [] { return ProbeOf(101)->numbers == std::vector{2}; });
}

TEST_P(Story, WhoDoesNotFollowScenesStaysUnlessItHasAsked) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    for (TestGame* game : {&ann, &bob})
        game->Do([] { network->FollowScenes(false); });
    ann.Do([] { network->LoadScene("Menu"); });
    // Bob reports himself as being in the scene without loading it, so the room doesn't wait for
    // him.
    for (TestGame* game : {&ann, &bob})
        Await(*game, [] { return network->Room().Scene() == "Menu" && network->Room().Me().isInScene; });
    // Ann doesn't follow either, but she has asked for this scene herself, and that is loaded in
    // any case.
    EXPECT_EQ(ann.Get().scenes.Active().Name(), "Menu");
    EXPECT_EQ(bob.Get().scenes.Active().Name(), "Yard");
}

TEST_P(Story, StatesFollowWhoeverOwnsAThing) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    const int ball = CreateIn(ann, "Ball");
    const int tank = CreateIn(ann, "Tank");
    Await(bob, [&] { return bool(ProbeOf(tank)); });
    bob.Do([&] {
        // A tank must be given by its owner, while a ball may be taken by another player.
        EXPECT_FALSE(NetworkView::Find(tank)->SetOwner(2));
        EXPECT_TRUE(NetworkView::Find(ball)->SetOwner(2));
        ProbeOf(ball)->level = 3;
    });
    Await(ann, [&] { return ProbeOf(ball)->level == 3 && !ProbeOf(ball)->IsMine(); });
    // States that Ann sent while she was still the owner must not set Bob's value back.
    bob.Do([&] { EXPECT_EQ(ProbeOf(ball)->level, 3); });

    ann.Do([&] { EXPECT_TRUE(NetworkView::Find(tank)->SetOwner(2)); });
    Await(bob, [&] { return ProbeOf(tank)->IsMine(); });
}

TEST_P(Story, WhoIsCutOffIsMissedAndComesBack) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    const int avatar = CreateIn(bob, "Avatar");
    const int tank = CreateIn(ann, "Tank");
    ann.Do([] { ProbeOf(101)->Call(To::AllBuffered, &Probe::Count, 1); });
    Await(bob, [] { return !ProbeOf(101)->numbers.empty(); });
    Await(ann, [&] { return bool(ProbeOf(avatar)); });

    peers.Cut(bob);
    // Ann isn't told by Bob; she has to notice his silence within this limit, and his avatar then
    // goes.
    EXPECT_TRUE(peers.RunUntil(ann, [&] { return !ProbeOf(avatar); }, 10));
    Await(bob, [] { return !network->Client().IsConnected(); });
    // Without the room, what was created in it ends on Bob's side too, and only the scene's own
    // views stay.
    EXPECT_THAT(ViewsIn(bob), ElementsAre(1, 100, 101));

    bob.Do([] { network->Connect({}, "test"); });
    Await(bob, [] { return network->Client().IsConnected(); });
    bob.Do([] { network->Client().ReturnToRoom(); });
    Await(bob, [] { return network->Room().Me().isInScene; });
    // The avatar ended while he was away, but the tank comes back under its old id.
    EXPECT_THAT(ViewsIn(bob), ElementsAre(1, 100, 101, tank));
    bob.Do([] {
        EXPECT_EQ(network->Room().Me().nick, "Bob");
        // The old 101 had run this call already. Yard is loaded afresh on return, so the kept call
        // doesn't count twice.
        EXPECT_THAT(ProbeOf(101)->numbers, ElementsAre(1));
    });
}

TEST_P(Story, WhatItsOwnerDestroysByHandEndsForAll) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    const int avatar = CreateIn(bob, "Avatar");
    Await(ann, [&] { return bool(ProbeOf(avatar)); });
    bob.Do([&] {
        // The id after the avatar's is only a part of the object, and the room knows objects as a
        // whole.
        EXPECT_FALSE(network->Destroy(ProbeOf(avatar + 1)->object)) << "half an object";
        // Destroying that part directly must neither end the whole for others nor cost Bob his
        // place in the room, as the last check shows.
        ProbeOf(avatar + 1)->object.Destroy();
    });
    peers.Run(0.5f);
    // Nobody calls network->Destroy here; the list notices the missing view and tells the room.
    bob.Do([&] { ProbeOf(avatar)->object.Destroy(); });
    Await(ann, [&] { return !ProbeOf(avatar); });
    bob.Do([] { EXPECT_TRUE(network->Client().IsInRoom()); });
}

TEST_P(Story, TheMasterRemovesAPlayer) {
    TestGame& ann = HostInYard();
    TestGame& bob = peers.AddInRoom("Bob");
    const int avatar = CreateIn(bob, "Avatar");
    // A list rather than a flag, so that a second report of leaving would be seen.
    std::vector<Ending> endings;
    bob.Do([&] { network->RoomLeft.Listen([&](Ending why) { endings.push_back(why); }); });
    Await(ann, [&] { return bool(ProbeOf(avatar)); });
    ann.Do([] { network->Client().RemovePlayer(2); });
    Await(ann, [&] { return !ProbeOf(avatar); });
    // The removed player loses the avatar as well, though it was his own.
    Await(bob, [&] { return !ProbeOf(avatar); });
    EXPECT_THAT(endings, ElementsAre(Ending::Removed));
}

}  // namespace
