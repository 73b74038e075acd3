/*
 * Checks how networked objects behave when no other player takes part: without a room, in an
 * offline room, and for copies that are not shared. ProbedPeers runs the games, and a Probe on an
 * object notes which calls reached it. The network is reached from within a game's Do or RunUntil,
 * and peers.Run gives late messages time to arrive before the results are checked.
 */
#include "engine/content/Templates.h"
#include "engine/network/testing/Probe.h"
#include "engine/objects/Create.h"

using testing::ElementsAre;

namespace {

// Loads through the game's own scenes and not through network->LoadScene, so the tests cover both
// ways.
void LoadHere(TestGame& game, const std::string& scene) {
    game.Do([&] { ASSERT_TRUE(game.Get().scenes.Load(scene)); });
}

TEST(Alone, CallsRunAsIfThisPlayerWereMasterWithOrWithoutARoom) {
    for (const bool isOffline : {false, true}) {
        ProbedPeers peers;
        TestGame& game = peers.Add();
        if (isOffline)
            game.Do([] { network->PlayOffline(); });
        LoadHere(game, "Yard");
        const int tank = CreateIn(game, "Tank", OwnedBy::Room, {"green"});
        peers.Run(0.2f);
        game.Do([&] {
            EXPECT_EQ(ProbeOf(tank)->hooks[1], "green");
            // View 100 comes with the scene and the tank was created in play; both must act alike.
            // Calls to all and to the master run here, while the one to others and the one named
            // Private leave no note.
            for (const int view : {100, tank}) {
                const Ref<Probe> probe = ProbeOf(view);
                probe->Call(To::AllBuffered, &Probe::Steer);
                probe->Call(To::Master, &Probe::Rule);
                probe->Call(To::Others, &Probe::Steer);
                NetworkView::Find(view)->Call(To::All, "Private");
                EXPECT_THAT(probe->notes, ElementsAre("steered", "ruled"));
                EXPECT_TRUE(network->Destroy(probe->object));
                EXPECT_FALSE(probe);
            }
        });
    }
}

TEST(Alone, TheOfflineRoomOutlastsScenesHoweverTheyAreLoaded) {
    ProbedPeers peers;
    TestGame& game = peers.Add();
    int entries = 0;
    game.Do([&] {
        network->RoomEntered.Listen([&] { ++entries; });
        network->PlayOffline();
        network->Client().SetRoomProperties({{"level", 3}});
        EXPECT_TRUE(network->LoadScene("Yard"));
    });
    // LoadScene only starts the loading, so the test waits for its end before it creates anything.
    ASSERT_TRUE(peers.RunUntil(game, [] { return !network->IsLoadingScene(); }));
    CreateIn(game, "Tank");
    // The scene's own object 101 is destroyed here and must be back after the plain load below,
    // while the room and its properties stay and RoomEntered is not raised again.
    game.Do([] { network->Destroy(ProbeOf(101)->object); });

    LoadHere(game, "Yard");
    peers.Run(0.2f);
    EXPECT_THAT(ViewsIn(game), ElementsAre(1, 100, 101));
    EXPECT_EQ(entries, 1);
    game.Do([] {
        EXPECT_TRUE(network->Room().IsMaster());
        EXPECT_EQ(network->Room().Options().properties.at("level"), Value(3));
        EXPECT_TRUE(network->Destroy(ProbeOf(101)->object));
    });
}

TEST(Alone, LateNewsOfTheLastRoomLeavesTheObjectsOfTheNextOneAlone) {
    ProbedPeers peers;
    TestGame& game = peers.Add();
    game.Do([] { network->PlayOffline(); });
    CreateIn(game, "Avatar");
    // The first room is left without a peers.Run in between, so whatever it still has to report
    // must not touch the tank made next.
    game.Do([] { network->PlayOffline(); });
    const int tank = CreateIn(game, "Tank");
    peers.Run(0.2f);
    EXPECT_THAT(ViewsIn(game), ElementsAre(tank));
}

TEST(Alone, APlainCopyIsOnlyThisPlayers) {
    ProbedPeers peers;
    TestGame& ann = peers.AddInRoom("Ann");
    TestGame& bob = peers.AddInRoom("Bob");
    LoadHere(ann, "Yard");
    LoadHere(bob, "Yard");
    bob.Do([] {
        // Copies both a template and an object that already has a view in the scene. The second is
        // the harder case: its copy must not take over view 101 or send calls in its name, which
        // is why 101 is checked here and with Ann.
        for (const Ref<SceneObject>& original : {Template("Tank"), FindByName("Gate")}) {
            const Ref<Probe> copy = Create(*original)->Get<Probe>();
            copy->Call(To::All, &Probe::Steer);
            copy->Call(To::All, &Probe::Count, 1);
            EXPECT_THAT(copy->notes, ElementsAre("steered"));
        }
        EXPECT_EQ(ProbeOf(101)->object.Name(), "Gate");
    });
    peers.Run(0.2f);
    ann.Do([] { EXPECT_TRUE(ProbeOf(101)->numbers.empty()); });
}

}  // namespace
