/*
 * Tests turrets and SAMs in simulated matches of one to three peers. A test builds guns and
 * enemies through one of the peers, lets game time run, and then asks the peers about health,
 * shots or wrecks. The guns need a started match, so the Turrets fixture starts one at the first
 * Join. Team 5 marks an enemy, while the guns under test are built without naming a team.
 */
#include "game/actors/TestField.h"
#include "game/actors/turrets/TurretEffectsController.h"
#include "game/actors/turrets/VRTurretController.h"
#include "game/actors/visuals/Remains.h"
#include "game/weapons/force/GravityGrabbable.h"

namespace {

/// In a match, since before it they hold their fire.
class Turrets : public TestField {
protected:
    TestGame& Join(const std::string& nick) {
        TestGame& game = TestField::Join(nick);
        // exchange returns the old value, so the first Join starts the match and later ones enter
        // a running one.
        if (!std::exchange(hasBegun, true))
            StartMatch(game);
        return game;
    }

private:
    bool hasBegun = false;
};

// Uses TestField and not Turrets, whose first Join would start the match before the silence could
// be observed.
TEST_F(TestField, NeitherTurretsNorSentinelsFireBeforeTheStart) {
    TestGame& ann = Join("Ann");
    const int turret = Build(ann, "Turret", {}), sentinel = Build(ann, "AlienSentinel", {0, 0, 10}, 5);
    const auto isHurt = [&](int id) { return Actor(id).CurrentHealth < Actor(id).StartingHealth; };
    peers.Run(9);
    EXPECT_FALSE(Ask(ann, [&] { return isHurt(turret) || isHurt(sentinel); }));
    StartMatch(ann);
    EXPECT_TRUE(peers.RunUntil(
        ann, [&] { return isHurt(turret) && isHurt(sentinel); }, 9));
}

TEST_F(Turrets, AllSeeEveryShotButEachHurtsOnceAlsoAfterTheBuilderHasLeft) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    Join("Cat");
    // Behind it, so that it has to turn and to look past itself.
    const int enemy = Build(ann, "WarpGate", {3, 0, -20}, 5);
    const int turret = Build(bob, "Turret", {});
    std::map<int, int> shots;
    Everywhere([&] {
        Actor<TurretEffectsController>(turret).Fired.Listen([&] { ++shots[network->Room().Me().number]; });
    });
    const auto lost = [&] { return Actor(enemy).StartingHealth - Actor(enemy).CurrentHealth; };
    peers.Run(4);
    Everywhere([&] { Actor<ZelvorStructure>(turret).DeactivateStructure(); });
    // Fired counts shots as they leave, so those still in the air have to land before the damage
    // is compared.
    peers.Run(0.6f);
    const int damage = Ask(bob, [&] { return Actor<VRTurretController>(turret).damage; });
    EXPECT_THAT(shots,
                testing::AllOf(testing::SizeIs(3), testing::Each(testing::Pair(testing::_, testing::Gt(4)))));
    // Each peer fired its own copy, but the loss must equal the shots that peer 2, the builder,
    // counted. With 5 shots on each of three peers, 5 hits count and not 15.
    Everywhere([&] { EXPECT_EQ(lost(), shots[2] * damage); });
    ann.Do([&] { EXPECT_EQ(ZelvorActor::Of(Actor(enemy).LastHitBy)->ownerId, 2); });

    Leave(bob);
    // Leaves 1 point of health, so that a single hit kills, now that the turret's builder is gone.
    Act(ann, [&] { Hurt(enemy, Actor(enemy).CurrentHealth - 1); });
    Everywhere([&] { Actor<ZelvorStructure>(turret).ActivateStructure(); });
    ASSERT_TRUE(peers.RunUntil(
        ann, [&] { return Actor(enemy).IsDead; }, 4));
    ann.Do([&] { EXPECT_EQ(Actor(enemy).KilledById, turret); });
}

TEST_F(Turrets, OneBuiltOnAWreckClearsItAwayAndLeavesOthers) {
    TestGame& ann = Join("Ann");
    const Vector3 ruined{0, 0, 20}, other{5, 0, 20};
    for (const Vector3 place : {ruined, other}) {
        const int id = Build(ann, "Turret", place);
        Act(ann, [&] { Hurt(id, 1000); });
    }
    Build(ann, "Turret", ruined);
    peers.Run(8);
    // Just the wreck under the new turret may go; the one 5 to the side has to remain.
    ann.Do([&] {
        const std::vector<Ref<Remains>> left = FindAll<Remains>();
        ASSERT_EQ(left.size(), 1u);
        EXPECT_EQ(left[0]->transform.Position(), other);
    });
}

TEST_F(Turrets, WhatAGravityGunHoldsIsSilentUntilItIsLetGo) {
    TestGame& ann = Join("Ann");
    TestGame& bob = Join("Bob");
    for (const auto& [kind, enemyAt] : {std::pair("Turret", Vector3{0, 0, 20}), {"SAM", {-12, 7, -20}}}) {
        SCOPED_TRACE(kind);
        const int enemy = Build(ann, "Wall", enemyAt, 5), gun = Build(ann, kind, {});
        const auto hurtsWithin = [&](float seconds) {
            // Full health again for each measurement, so that damage from an earlier phase doesn't
            // count.
            ann.Do([&] { Actor(enemy).CurrentHealth = Actor(enemy).StartingHealth = 9000; });
            peers.Run(seconds);
            return Ask(ann, [&] { return Actor(enemy).CurrentHealth < 9000; });
        };
        EXPECT_TRUE(hurtsWithin(4));
        Act(bob, [&] { Actor<GravityGrabbable>(gun).Grab(nullptr); });
        // Lets shots that were under way at the grab land before the next measurement.
        peers.Run(2);
        EXPECT_FALSE(hurtsWithin(4));
        Act(bob, [&] { Actor<GravityGrabbable>(gun).Release(); });
        EXPECT_TRUE(hurtsWithin(4));
        // Clears the field for the next kind, whose gun is built at the same spot.
        Act(ann, [&] {
            Actor(enemy).object.Destroy();
            Actor(gun).object.Destroy();
        });
    }
}

TEST_F(Turrets, OneJustOutOfReachDoesNotKeepItFromOneNearby) {
    TestGame& ann = Join("Ann");
    // This wall at 31 is beyond the turret's reach, and the one at 10 is within it.
    Build(ann, "Wall", {0, 0, 31}, 5);
    const int near = Build(ann, "Wall", {10, 0, 0}, 5);
    Build(ann, "Turret", {});
    peers.Run(3.5f);
    EXPECT_LT(Ask(ann, [&] { return Actor(near).HealthShare(); }), 1);
}

TEST_F(Turrets, EachKindFiresAtWhatItShould) {
    const struct {
        const char* kind;
        Vector3 enemy;
        int team;
        bool isBehindGate, isHit;
    } cases[] = {
        {"Turret", {0, 0, 25}, 5, false, true},   {"Turret", {0, 0, 31}, 5, false, false},
        {"Turret", {0, 0, 25}, -1, false, false}, {"Turret", {0, 0, 25}, 5, true, false},
        {"Turret", {10, 8, 0}, 5, false, true},   {"SAM", {0, 0, 20}, 5, false, false},
        {"SAM", {-12, 7, -20}, 5, false, true},
    };
    TestGame& ann = Join("Ann");
    std::vector<int> enemies;
    for (const auto& test : cases) {
        // Sets the pairs 100 apart. The index is the count of enemies so far, so case 0 stands at
        // x = -300 and case 6 at 300.
        const Vector3 place{100.0f * float(enemies.size()) - 300, 0, 100};
        enemies.push_back(Build(ann, "Turret", place + test.enemy, test.team));
        // Halfway between them, and built without a team like the gun: a building of its own side
        // stops the shot.
        if (test.isBehindGate)
            Build(ann, "WarpGate", place + test.enemy / 2);
        // Done before the gun exists, so that none of its hits is overwritten.
        ann.Do([&] { Actor(enemies.back()).CurrentHealth = Actor(enemies.back()).StartingHealth = 9000; });
        Build(ann, test.kind, place);
    }
    peers.Run(3.5f);
    for (std::size_t i = 0; i < enemies.size(); ++i)
        EXPECT_EQ(Ask(ann, [&] { return Actor(enemies[i]).CurrentHealth < 9000; }), cases[i].isHit) << i;
}

}  // namespace
