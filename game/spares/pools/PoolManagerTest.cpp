/*
 * Tests the pools with a manager made from JSON templates: the pace of filling, reuse in turn,
 * agents that are moved, a repeated tag, and rooms. Spawn reaches the manager through its static
 * instance, so each test creates the Pools template first. The expected times follow from the
 * default wait of 0.2 seconds after each object.
 */
#include "game/spares/pools/PoolManager.h"

#include <gmock/gmock.h>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/paths/WalkArea.h"
#include "engine/paths/WalkSurface.h"
#include "game/Classes.h"

namespace {

void WriteContent(auto& to) {
    to.Write("templates/Bug.json", R"({"components": {"NetworkView": {}}})");
    // None stands for a pool that is entered but empty, Late for one that is filled last.
    to.Write("templates/Enemies.json", R"({"components": {"PoolObject": {"pools": [
        {"tag": "Bug", "prefab": {"template": "Bug"}, "size": 2},
        {"tag": "None", "prefab": {"template": "Bug"}, "size": 0},
        {"tag": "Late", "prefab": {"template": "Bug"}, "size": 3}]}}})");
    to.Write("templates/Pools.json",
             R"({"components": {"PoolManager": {"dataBase": {"template": "Enemies"}}}})");
}

// A turn of 90 degrees about y makes the object face along x, which the first test checks.
Ref<SceneObject> Spawn(const std::string& tag, float x = 0) {
    return PoolManager::instance->SpawnFromPool(tag, {x, 0, 0}, Quaternion::Euler({0, 90, 0}));
}

TEST(Pools, FillBitByBitAndHandOutTheirObjectsInTurn) {
    TestGame game(AllClasses());
    WriteContent(game);
    game.Do([] { Create(*Template("Pools")); });
    // Both objects of Bug exist after 0.2 seconds, but their pool is entered only at about 0.4.
    game.Run(0.3f);
    game.Do([] {
        EXPECT_FALSE(Spawn("Bug"));
        EXPECT_EQ(FindAll<NetworkView>(Inactive::Include).size(), 2);
        EXPECT_TRUE(FindAll<NetworkView>().empty());
    });
    game.Run(0.3f);
    game.Do([] {
        EXPECT_TRUE(PoolManager::instance->IsInstantiating());
        // At 0.6 seconds Late is still being filled, None holds nothing and Unknown has no entry.
        EXPECT_FALSE(Spawn("Late") || Spawn("None") || Spawn("Unknown"));

        const Ref<SceneObject> first = Spawn("Bug", 1), second = Spawn("Bug", 2);
        EXPECT_NE(first, second);
        PoolManager::DeleteFromPool(*first);
        EXPECT_FALSE(first->IsActive());
        // Both have been handed out once, so the first is at the front again.
        EXPECT_EQ(Spawn("Bug", 3), first);
        EXPECT_TRUE(first->IsActive());
        EXPECT_EQ(first->transform.Position().x, 3);
        EXPECT_NEAR(first->transform.Forward().x, 1, 1e-5f);

        second->Destroy();
        // The destroyed one had come to the front; it is dropped and the other taken.
        EXPECT_EQ(Spawn("Bug"), first);
    });
    // Late needs three waits from 0.4 on, so it is ready at about 1 second.
    game.Run(0.6f);
    game.Do([] {
        EXPECT_FALSE(PoolManager::instance->IsInstantiating());
        EXPECT_TRUE(Spawn("Late"));
    });
}

TEST(Pools, WhatWalksIsSetOnTheGroundAndForgetsItsWay) {
    TestGame game(AllClasses());
    WriteContent(game);
    game.Do([] {
        // Its top lies at -1 + 0.5 = -0.5, the height expected below.
        CreateEmpty("Floor", {.position = Vector3{0, -1, 0}})->Add<WalkSurface>()->size = {40, 1, 40};
        CreateEmpty("Area")->Add<WalkArea>()->Bake();
        // Added to the template before the manager copies it, so that both pooled objects have an
        // agent.
        Template("Bug")->Add<Agent>();
        Create(*Template("Pools"));
    });
    game.Run(0.5f);
    Ref<SceneObject> first, second;
    game.Do([&] {
        first = Spawn("Bug", 1);
        second = Spawn("Bug", 5);
        EXPECT_TRUE(first->Get<Agent>()->SetDestination({-15, -0.5f, 0}));
        // It is taken again on its way to -15; that it is still near 10 half a second later shows
        // the way is forgotten.
        EXPECT_EQ(Spawn("Bug", 10), first);
    });
    game.Run(0.5f);
    game.Do([&] {
        EXPECT_LT(Distance(first->transform.Position(), Vector3{10, -0.5f, 0}), 0.25f);
        EXPECT_LT(Distance(second->transform.Position(), Vector3{5, -0.5f, 0}), 0.25f);
    });
}

TEST(Pools, ATagThatComesTwiceEndsTheFilling) {
    TestGame game(AllClasses());
    WriteContent(game);
    game.Do([] {
        // This was None, with size 0, so the filling fails right after Bug is entered and never
        // reaches Late.
        Template("Enemies")->Get<PoolObject>()->pools[1].tag = "Bug";
        Create(*Template("Pools"));
    });
    game.Run(2);
    EXPECT_THAT(game.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Two pools have the tag Bug")));
    game.Do([] { EXPECT_TRUE(Spawn("Bug") && !Spawn("Late")); });
}

TEST(Pools, TheOfflineRoomIsARoomLikeAnyOther) {
    TestPeers peers(AllClasses());
    WriteContent(peers);
    TestGame& alone = peers.Add();
    alone.Do([] {
        network->PlayOffline();
        Create(*Template("Pools"));
    });
    peers.Run(1.5f);
    alone.Do([] { EXPECT_TRUE(Spawn("Bug")->Get<NetworkView>()->IsShared()); });
}

TEST(Pools, AmongOthersOnlyTheMasterSpawnsAndForTheRoom) {
    TestPeers peers(AllClasses());
    WriteContent(peers);
    TestGame &master = peers.AddInRoom("Ann"), &guest = peers.AddInRoom("Ben");
    for (TestGame* game : {&master, &guest})
        game->Do([] { Create(*Template("Pools")); });
    peers.Run(1.5f);
    guest.Do([] { EXPECT_FALSE(Spawn("Bug")); });
    master.Do([] { EXPECT_TRUE(Spawn("Bug", 4)); });
    peers.Run(0.3f);
    guest.Do([] {
        // The sleeping copies in the guest's own pools are not found, so the one view is what the
        // master created.
        const std::vector<Ref<NetworkView>> shown = FindAll<NetworkView>();
        ASSERT_EQ(shown.size(), 1);
        EXPECT_EQ(shown[0]->Owner(), 0);
        EXPECT_EQ(shown[0]->transform.Position().x, 4);
    });
}

}  // namespace
