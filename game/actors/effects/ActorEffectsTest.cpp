/*
 * Two peers, Ann and Bob, must agree on the same actors: Ann builds and acts, and Everywhere runs
 * a block for each peer, to cause something there or to check it. The first test lands a shell on
 * every peer and expects its damage just once. The second lets Bob join after the doors and the
 * side have changed, and compares what he finds with what Ann has.
 */
#include "engine/objects/Create.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Layers.h"
#include "game/actors/TestField.h"
#include "game/actors/effects/AllySwitcher.h"
#include "game/actors/effects/SplashDamageController.h"
#include "game/actors/structures/TwoStateDoor.h"
#include "game/actors/visuals/CorruptedVisualization.h"

namespace {

using ActorEffects = TestField;

TEST_F(ActorEffects, ASplashHurtsEachOnceByDistanceAndNotBehindAShield) {
    TestGame& ann = Join("Ann");
    Join("Bob");
    const int attacker = Build(ann, "Wall", {0, 0, 80}, 5);
    // With the defaults of 50 damage within 7 metres, the Bunker at 3.5 gets a share of 1 - 3.5 /
    // 7 = 0.5 and loses 25. The Armory stands on the rim at 7 and loses nothing. The
    // MineralExtractor is as near as the Bunker, but has the shield before it.
    const std::pair<int, int> victims[] = {{Build(ann, "Bunker", {3.5f, 0, 40}), 25},
                                           {Build(ann, "Armory", {0, 0, 47}), 0},
                                           {Build(ann, "MineralExtractor", {-3.5f, 0, 40}), 0}};
    Everywhere([&] {
        const Ref<SceneObject> shield = CreateEmpty("Shield", {.position = Vector3{-2, 0, 40}});
        shield->layer = std::countr_zero(LayersNamed({"EnergyShield"}));
        shield->Add<BoxCollider>();
        const Ref<SceneObject> shell = CreateEmpty("Shell", {.position = Vector3{0, 0, 40}});
        shell->Add<SplashDamageController>()->InitCollision(Actor(attacker).object);
    });
    peers.Run(0.3f);
    Everywhere([&] {
        for (const auto& [id, lost] : victims)
            EXPECT_EQ(Actor(id).StartingHealth - Actor(id).CurrentHealth, lost) << Actor(id).actorName;
    });
}

TEST_F(ActorEffects, ANewcomerFindsDoorsOpenAndEndsASwitchOfSidesWithTheOthers) {
    TestGame& ann = Join("Ann");
    const int id = Build(ann, "Bunker", {0, 0, 40});
    const auto door = [&] { return Actor(id).object.GetBelow<TwoStateDoor>(); };
    Act(ann, [&] {
        door()->ToggleDoor();
        door()->ToggleDoor();
        Actor(id).object.Add<AllySwitcher>()->ChangeTeams(5, 3);
    });
    // The switch must still be running when Bob arrives, or he would have no borrowed side to
    // find.
    Join("Bob");
    const auto expectTeam = [&](int team) {
        Everywhere([&] {
            EXPECT_TRUE(door()->isOpen);
            EXPECT_EQ(Actor(id).teamId, team);
            EXPECT_EQ(Actor(id).object.GetAllBelow<CorruptedVisualization>().size(), team == 5 ? 1u : 0u);
        });
    };
    expectTeam(5);
    ASSERT_TRUE(peers.RunUntil(
        ann, [&] { return Actor(id).teamId == 0; }, 3));
    peers.Run(0.3f);
    expectTeam(0);
}

}  // namespace
