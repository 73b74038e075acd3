/*
 * Plays several peers over a simulated network and checks that they agree on who holds a thing,
 * which drop zone it is in and how map objects are set up. A test acts on one peer, lets the
 * network run and then looks at the others. Ann joins first and is player 1, Bob is player 2;
 * these numbers appear as holders and owners.
 */
#include <gmock/gmock.h>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Find.h"
#include "game/Classes.h"
#include "game/interaction/Grabbable.h"
#include "game/interaction/SnapDropZone.h"
#include "game/multiplayer/replication/NetworkGrabManager.h"
#include "game/multiplayer/replication/NetworkSnapManager.h"
#include "game/world/map/EditorDoorController.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

Ref<Grabbable> Thing(const char* name = "Key") {
    return FindByName(name)->Get<Grabbable>();
}

// The holder's player number as the current peer knows it, 0 for nobody.
int Holder(const char* name = "Key") {
    return FindByName(name)->Get<NetworkGrabManager>()->currentGrabOwner();
}

Ref<SnapDropZone> Zone(const char* name) {
    return FindByName(name)->Get<SnapDropZone>();
}

/// Ann, the master, and Bob in a yard with things to take and places to put them.
class SharedState : public testing::Test {
protected:
    SharedState() {
        // Key has a view of its own and one on Ring, which its grab manager lists, so both must
        // change owners together. Lever and Hook have no handle and go by their scene paths; Lock
        // goes by its attachment.
        peers.Write("scenes/Yard.json", R"({"objects": [
            {"name": "Key", "children": [{"name": "Ring", "components": {"NetworkView": {"id": 40001}}}],
             "components": {"NetworkView": {"id": 40000}, "Grabbable": {}, "NetworkSnapManager": {},
                            "NetworkGrabManager": {"ownAdditionalPhotonviews": ["Ring"]}}},
            {"name": "Lever", "components": {"Grabbable": {}, "NetworkGrabManager": {}}},
            {"name": "Hook", "position": [0, 2, 0], "components": {"SnapDropZone": {}}},
            {"name": "Lock", "components": {"SnapDropZone": {}, "NetworkAttachment": {"id": 3}}}]})");
        peers.Write("templates/Cup.json", R"({"components": {
            "NetworkView": {"isFree": true}, "Grabbable": {}, "NetworkGrabManager": {}}})");
        // The countdown of 3 is what a door keeps when its data has no usable one.
        peers.Write("templates/Door.json", R"({"components": {"NetworkView": {},
            "EditorDoorController": {"countDown": 3}, "NetworkInitializerAnimatedDoor": {}}})");
        peers.Write("templates/Wall.json",
                    R"({"components": {"NetworkView": {}, "NetworkInitializerEnergyWall": {}}})");
        peers.Weather() = {.delay = 0.03f};
        ann = &peers.AddInRoom("Ann");
        ann->Do([] { network->LoadScene("Yard"); });
        // Bob does not load Yard himself; he has it from joining the room after Ann loaded it.
        bob = &peers.AddInRoom("Bob");
    }

    /// One does something, and all have heard of it when this returns.
    void Act(TestGame* game, const std::function<void()>& work) {
        game->Do(work);
        // Ten times the delay set above, which leaves time for a message to go out and its answer
        // to come back.
        peers.Run(0.3f);
    }

    TestPeers peers{AllClasses()};
    TestGame *ann, *bob;
};

TEST_F(SharedState, WhatOneHoldsNoOtherCanTakeAndItsViewsStayWithTheLastHolder) {
    Act(bob, [] { EXPECT_TRUE(Thing()->Grab()); });
    Act(ann, [] {
        // The key holds the prefix, the view's id and an empty path, as Key is the handle's own
        // object. The value is Bob's number.
        EXPECT_TRUE(NetUtils::ReadRoom<ValueTable>("ngm$40000$$") == ValueTable({{"go", 2}}));
        EXPECT_FALSE(Thing()->Grab());
        EXPECT_TRUE(Thing("Lever")->Grab());
    });
    Act(bob, [] {
        EXPECT_EQ(Holder("Lever"), 1);
        Thing()->Ungrab();
    });
    ann->Do([] {
        // Letting go frees the thing but does not give the views back: both still belong to Bob.
        EXPECT_EQ(network->Room().OwnerOf(40000), 2);
        EXPECT_EQ(network->Room().OwnerOf(40001), 2);
        // Hiding and showing the thing again must not leave it barred to Ann.
        FindByName("Key")->SetActive(false);
        FindByPath("/Key")->SetActive(true);
        EXPECT_TRUE(Thing()->Grab());
    });
}

TEST_F(SharedState, OfTwoWhoGrabAtOnceOneHoldsAndOwnsTheThing) {
    // Loss shuffles the messages of the two, so the views and the thing may go different ways.
    peers.Weather() = {.delay = 0.03f, .jitter = 0.02f, .loss = 0.1f};
    TestGame* games[] = {ann, bob};
    for (int round = 0; round < 20; ++round) {
        // Both grabs succeed at first, because the network has not run between them and neither
        // peer knows of the other's.
        for (TestGame* game : games)
            game->Do([] { EXPECT_TRUE(Thing()->Grab()); });
        // Much longer than the delay, so that the peers can settle in spite of lost messages.
        peers.Run(2);

        int winner = 0;
        ann->Do([&] { winner = Holder(); });
        ASSERT_NE(winner, 0) << round;
        for (TestGame* game : games)
            game->Do([&] {
                // The loser's grab must have been undone: only the winner's peer still has the
                // thing in hand.
                EXPECT_EQ(Thing()->IsGrabbed(), network->Room().Me().number == winner) << round;
                EXPECT_EQ(Holder(), winner) << round;
                EXPECT_EQ(network->Room().OwnerOf(40000), winner) << round;
                EXPECT_EQ(network->Room().OwnerOf(40001), winner) << round;
            });
        // The expectations above do not end the test by themselves; this stops it at the first
        // round that went wrong.
        ASSERT_FALSE(HasFailure());
        // Player numbers start at 1 and the array is in the order of joining, so winner 2 is
        // games[1], Bob.
        games[winner - 1]->Do([] { Thing()->Ungrab(); });
        peers.Run(1);
    }
}

TEST_F(SharedState, APlayersOwnThingIsFreeOnlyOnceItWasLetGo) {
    Act(bob, [] { network->Create("Cup", {}, {}); });
    ann->Do([] { EXPECT_FALSE(Thing("Cup(Clone)")->isGrabbable); });
    // Bob has not grabbed the cup, so the event is raised by hand to act as his letting go.
    Act(bob, [] { Thing("Cup(Clone)")->Ungrabbed.Raise(); });
    ann->Do([] { EXPECT_TRUE(Thing("Cup(Clone)")->isGrabbable); });
}

TEST_F(SharedState, WhatWasTakenAndHasEndedLeavesNothingInTheRoom) {
    for (int cup = 0; cup < 5; ++cup) {
        Act(bob, [] {
            network->Create("Cup", {}, {});
            Thing("Cup(Clone)")->Grab();
        });
        // Destroyed while still held, so no release comes first that could clear the property.
        Act(bob, [] { network->Destroy(*FindByName("Cup(Clone)")); });
    }
    // Leaves one grab property on purpose. A count of exactly 1 then shows both that the search
    // finds such keys and that the five cups left none.
    Act(bob, [] { Thing("Lever")->Grab(); });
    Act(ann, [] {
        EXPECT_EQ(std::ranges::count_if(NetUtils::RoomProperties(),
                                        [](const auto& entry) { return entry.first.starts_with("ngm$"); }),
                  1);
    });
}

TEST_F(SharedState, NewcomersSeeThePresentStateAndWhatALeaverHeldIsFree) {
    Act(bob, [] {
        Thing("Lever")->Grab();
        Zone("Lock")->ForceSnap(*Thing());
    });
    // Cat was not there for the grab or the snap, so she can know of them only from the room's
    // properties.
    TestGame& cat = peers.AddInRoom("Cat");
    cat.Do([] {
        EXPECT_EQ(Holder("Lever"), 2);
        EXPECT_EQ(Thing()->StoredDropZone(), Zone("Lock"));
    });

    // Bob leaves with Lever in hand. Those who saw him hold it must free it, and so must Dan, who
    // comes later and finds only what the room still says.
    peers.Remove(*bob);
    TestGame& dan = peers.AddInRoom("Dan");
    for (TestGame* game : {ann, &cat, &dan})
        game->Do([] { EXPECT_TRUE(Thing("Lever")->isGrabbable); });
}

TEST_F(SharedState, ALevelThatStartsAnewForgetsTheLastRound) {
    const auto play = [] {
        Thing("Lever")->Grab();
        Zone("Hook")->ForceSnap(*Thing());
    };
    const auto expectFresh = [] {
        EXPECT_TRUE(Thing("Lever")->isGrabbable);
        EXPECT_FALSE(Thing()->IsInDropZone());
    };
    Act(bob, play);
    // The room's scene starts anew for both, with the same keys as before, so old states would fit
    // the new objects if they were kept.
    Act(ann, [] { network->LoadScene("Yard"); });
    ann->Do(expectFresh);
    Act(bob, expectFresh);
    // Playing again shows that dropping the old states does not swallow the new ones.
    Act(bob, play);
    ann->Do([] { EXPECT_EQ(Holder("Lever"), 2); });

    Act(bob, [] { network->PlayOffline(); });
    // Alone, Bob changes scenes without the room, so the states must be dropped when the new scene
    // makes its PropertyEventHandler. The first load gives a fresh start, the second one is the
    // check.
    Act(bob, [] { Game::Current()->scenes.Load("Yard"); });
    Act(bob, play);
    Act(bob, [] { Game::Current()->scenes.Load("Yard"); });
    bob->Do(expectFresh);
}

TEST_F(SharedState, OutsideOfRoomsAGrabChangesNothing) {
    bob->Do([] {
        network->Disconnect();
        Thing()->Grab();
        EXPECT_EQ(Holder(), 0);
        EXPECT_TRUE(Thing()->isGrabbable);
    });
}

TEST_F(SharedState, AThingGoesFromZoneToZoneForAllAndEchoesDoNotMoveIt) {
    int snaps = 0;
    Act(bob, [&] {
        Thing()->SnappedToDropZone.Listen([&] { ++snaps; });
        Zone("Lock")->ForceSnap(*Thing());
        Zone("Hook")->ForceSnap(*Thing());
    });
    // Bob's own two snaps and no more. If the echo of Lock were applied after he had moved on to
    // Hook, it would snap the thing again and raise the count.
    EXPECT_EQ(snaps, 2);
    Act(ann, [] {
        EXPECT_FALSE(Zone("Lock")->Snapped());
        // This is the position of Hook, so Ann's copy has really moved there.
        EXPECT_EQ(Thing()->transform.Position(), Vector3(0, 2, 0));
        Thing()->Grab();
    });
    bob->Do([] { EXPECT_FALSE(Zone("Hook")->Snapped()); });
}

TEST_F(SharedState, NonsenseInTheRoomIsSkippedKeyByKey) {
    Act(bob, [] { Zone("Hook")->ForceSnap(*Thing()); });
    Act(bob, [] {
        const ValueTable mine{{"go", 2}};
        // Only the entry for Lever is sound. The others have too few pieces, an id that is no
        // number or cannot be negated, a value that is no table, a holder that is no number, no
        // "pid", or a prefix that no behaviour has. The tail "more" is not read, so that key still
        // reaches Key, where its value is refused.
        network->Client().SetRoomProperties({{"GameState", "GameEnded"},
                                             {"a$b", mine},
                                             {"ngm$-2147483648$$", mine},
                                             {"ngm$40000$$", "text"},
                                             {"ngm$40000$$more", ValueTable{{"go", "me"}}},
                                             {"ngm$0$/Lever$", mine},
                                             {"ngm$+x$$", mine},
                                             {"nsm$40000$$", mine},
                                             {"zzz$40000$$", mine}});
    });
    ann->Do([] {
        EXPECT_EQ(Holder(), 0);
        // The sound entry took effect, so its bad neighbours did not stop the delivery.
        EXPECT_EQ(Holder("Lever"), 2);
    });

    // The first path leads to no object, the second to one without a drop zone; each has its own
    // error.
    for (const char* path : {"/Nowhere", "/Lever"})
        Act(bob, [&] {
            NetUtils::SetRoomCustomProperty("nsm$40000$$", ValueTable{{"pid", 0}, {"pth", path}});
        });
    for (TestGame* game : {ann, bob}) {
        EXPECT_THAT(game->TakeErrors(),
                    ElementsAre("Couldn't find DropZoneNetRef: /Nowhere", HasSubstr("no drop zone: /Lever")));
        // Neither state could be applied, so the thing stays in the zone where it was.
        game->Do([] { EXPECT_EQ(Thing()->StoredDropZone(), Zone("Hook")); });
    }
}

TEST_F(SharedState, MapObjectsTakeWhatIsUsableOfTheirData) {
    const Vector3 large{2, 3, 4};
    // The name is at place 0, the parameters at 3 and the scale at 4. "12.5" becomes the
    // countdown, while "0" and "soon" leave 3. The NaN in door c costs it the scale but not the
    // name, and a list that ends early leaves the rest as the template has it.
    const struct {
        ValueList data;
        const char* name;
        float countDown;
        Vector3 scale;
    } doors[] = {
        {{"a", true, 0, "12.5", large}, "a", 12.5f, large},
        {{"b", true, 0, "0", large}, "b", 3, large},
        {{"c", true, 0, "soon", Vector3{NAN, 1, 1}}, "c", 3, Vector3::One},
        {{"d"}, "d", 3, Vector3::One},
        {{}, "Door(Clone)", 3, Vector3::One},
    };
    Act(ann, [&] {
        for (const auto& door : doors)
            network->Create("Door", {}, {}, OwnedBy::Room, door.data);
        network->Create("Wall", {}, {}, OwnedBy::Room, {"w", true, 0, "", large});
    });
    // Ann created the objects, so Bob's copies show that the data reaches other peers too.
    bob->Do([&] {
        for (const auto& door : doors) {
            EXPECT_EQ(FindByName(door.name)->Get<EditorDoorController>()->countDown, door.countDown);
            EXPECT_EQ(FindByName(door.name)->transform.LocalScale(), door.scale);
        }
        EXPECT_EQ(FindByName("w")->transform.LocalScale(), large);
    });
}

}  // namespace
