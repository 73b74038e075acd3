/*
 * Tests what becomes of orders given to a combat droid when more than one peer runs the world. A
 * test gives an order on the owner's side, lets simulated time pass and then looks at the droid,
 * and often at Bob's copy as well, since both have to agree. Enemies and leaders are placed at
 * measured distances, so that a wrong decision shows as a wrong position or as health lost. Later
 * tests take peers away and let others join, to see that orders and weapons outlast their first
 * owner.
 */
#include <algorithm>
#include <array>
#include <bit>

#include "engine/objects/Find.h"
#include "engine/paths/Obstacle.h"
#include "engine/physics/BoxCollider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/multiplayer/avatars/SetupPlayerAvatar.h"
#include "game/units/testing/Arena.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/units/UnitsWeaponController.h"

namespace {

/// Ann commands a droid; Bob only has a copy of it.
class Orders : public Arena {
protected:
    // Bob has joined and the droid is spawned before this body runs. The 0.3 seconds leave time
    // for word of the droid to reach him over the delay of 0.05; only then can the copy be looked
    // up by id.
    Orders() {
        peers.Weather().delay = 0.05f;
        peers.Run(0.3f);
        copy = In<TalvecAISystem>(bob, droid->id);
    }

    void Give(const std::function<void(ControllableActor&)>& order) {
        game.Do([&] { order(*droid->object.Get<ControllableActor>()); });
    }
    // Both have to be within the distance at the same moment. With zero seconds it gives them no
    // time to walk and asks where they stand now.
    bool BothReach(Vector3 place, float within = 2, float seconds = 15) {
        return Sees([&] { return Apart(*droid, place) < within && Apart(*copy, place) < within; }, seconds);
    }

    // The order of these members counts: Bob joins first, then the droid is spawned. The copy
    // stays empty until the constructor looks it up.
    TestGame& bob = Join("Bob");
    Ref<TalvecAISystem> droid = Spawn("CombatDroid", {}), copy;
};

TEST_F(Orders, OnTheMoveItIgnoresEnemiesButNotOnAnAttackMove) {
    const Ref<TalvecAISystem> enemy = Dummy("ArthromahreBoss", {0, 0, 38});
    Give([](auto& unit) { unit.Move({0, 0, 16}); });
    EXPECT_TRUE(BothReach({0, 0, 16}));
    // On arrival the enemy is 38 - 16 = 22 away and still unhurt. With the order carried out, the
    // droid is free to open fire, which the next line gives it four seconds to do.
    EXPECT_EQ(Lost(*enemy), 0);
    EXPECT_TRUE(Sees([&] { return Lost(*enemy) > 0; }, 4));

    Give([](auto& unit) { unit.AttackMove({20, 0, 16}); });
    peers.Run(3);
    // It starts about 20 from this goal. More than 12 still to go after three seconds means that
    // it stopped to fight.
    EXPECT_GT(Apart(*droid, {20, 0, 16}), 12);
    // With the enemy gone nobody repeats the order, so the droid must have kept its goal through
    // the fight.
    game.Do([&] { network->Destroy(enemy->object); });
    EXPECT_TRUE(BothReach({20, 0, 16}));
}

// Eight droids start one apart in a grid of four by two, the first of them being the fixture's own
// at the origin. Number 5, for example, stands at x = 1, z = 1.
TEST_F(Orders, ThoseWhoAreSentToOnePlaceStandThereWithElbowRoom) {
    std::vector<Ref<TalvecAISystem>> squad{droid};
    for (int i = 1; i < 8; ++i)
        squad.push_back(Spawn("CombatDroid", {static_cast<float>(i % 4), 0, static_cast<float>(i / 4)}));
    game.Do([&] {
        for (const auto& unit : squad)
            unit->object.Get<ControllableActor>()->Move({0, 0, 14});
    });
    // Compares each pair once, as j stays below i: 28 pairs for eight droids. The 100 is just a
    // start above any gap to be expected here.
    const auto narrowest = [&] {
        float gap = 100;
        for (std::size_t i = 0; i < squad.size(); ++i)
            for (std::size_t j = 0; j < i; ++j)
                gap = std::min(gap, Apart(*squad[i], squad[j]->transform.Position()));
        return gap;
    };
    peers.Run(14);
    EXPECT_GT(narrowest(), 1.4f) << "their rifles would reach into each other";
    for (const auto& unit : squad)
        EXPECT_LT(Apart(*unit, {0, 0, 14}), 5);
    // Remembered after they have settled, so that the two seconds below measure only restlessness
    // and not the walk.
    std::vector<Vector3> places;
    for (const auto& unit : squad)
        places.push_back(unit->transform.Position());
    peers.Run(2);
    for (std::size_t i = 0; i < squad.size(); ++i)
        EXPECT_LT(Apart(*squad[i], places[i]), 0.1f) << "they come to rest";
}

TEST_F(Orders, FollowersStepOutOfTheViewAndTheLineOfFireOfTheirLeader) {
    const Ref<ZelvorCharacter> leader = Spawn<ZelvorCharacter>("PlayerAvatar", {});
    const Ref<TalvecAISystem> second = Spawn("CombatDroid", {0.5f, 0, 3}),
                              third = Spawn("CombatDroid", {-1, 0, 4});
    game.Do([&] {
        // There is no rig for it to follow.
        leader->object.Get<SetupPlayerAvatar>()->Destroy();
        // All three start in the way. This one is only 1 from the leader, and the others stand 3
        // and 4 ahead of him, at most 1 to the side.
        droid->transform.SetPosition({0, 0, 1});
        for (const auto& unit : {droid, second, third})
            unit->object.Get<ControllableActor>()->FollowUnit(leader->id, false);
    });
    // A follower is clear if it is more than 2 away and outside a lane 5 long and 1.5 wide to
    // either side of the view. At depth 3 and 0.5 aside it blocks; at depth 3 and 2 aside it does
    // not. Height is left out.
    const auto isClear = [&] {
        const Transform& eyes = leader->Avatar->transform;
        return std::ranges::all_of(std::array{droid, second, third}, [&](const auto& unit) {
            const Vector3 offset = (unit->transform.Position() - eyes.Position()).Flat();
            const float depth = Dot(offset, eyes.Forward()), aside = std::abs(Dot(offset, eyes.Right()));
            return offset.Length() > 2 && (depth < 0 || depth > 5 || aside > 1.5f);
        });
    };
    EXPECT_TRUE(Sees(isClear, 6));
    peers.Run(3);
    EXPECT_TRUE(isClear()) << "they stay there";
    const std::vector<Vector3> places{droid->transform.Position(), second->transform.Position(),
                                      third->transform.Position()};
    game.Do([&] { leader->transform.SetRotation(Quaternion::Euler(0, 90, 0)); });
    peers.Run(3);
    // The three drifts are added up, so together they may not exceed 0.3.
    EXPECT_LT(Apart(*droid, places[0]) + Apart(*second, places[1]) + Apart(*third, places[2]), 0.3f)
        << "while he only turns, they stay where he looks for them";
    // Proves that the turn did bring somebody into the lane. Otherwise their standing still would
    // show nothing.
    EXPECT_FALSE(isClear());
    // He walks 3 to the side and then back to the origin, and they have to clear his view after
    // each step.
    for (const Vector3 step : {Vector3{3, 0, 0}, Vector3::Zero}) {
        game.Do([&] { leader->transform.SetPosition(step); });
        EXPECT_TRUE(Sees(isClear, 6)) << "but not when he walks on";
    }

    peers.Run(1.5f);
    game.Do([&] {
        leader->transform.SetRotation({});
        // Depth 3.5 and 0.2 aside is within the lane. As the leader has only turned since his last
        // step, the droid is expected to remain there, which gives the next part its starting
        // point.
        droid->transform.SetPosition({0.2f, 0, 3.5f});
    });
    peers.Run(3);
    EXPECT_FALSE(isClear());
    const Ref<TalvecAISystem> distant = Dummy("ArthromahreBoss", {0, 0, 45});
    Ref<SceneObject> hill;
    // The hill stands between the leader at 0 and the enemy at 45 and hides the one from the
    // other.
    game.Do([&] {
        hill = CreateEmpty("Hill", {.position = Vector3{0, 0, 30}});
        // Turns a mask with one layer in it into the number of that layer: a mask of binary 1000
        // gives 3.
        hill->layer = std::countr_zero(LayersNamed({"Ground"}));
        hill->Add<BoxCollider>()->SetSize({40, 30, 4});
    });
    peers.Run(3);
    EXPECT_FALSE(isClear()) << "He doesn't see that enemy.";
    // Nothing but the hill changes here, so if the droid now steps aside, it is because the leader
    // has come to see the enemy.
    game.Do([&] { hill->Destroy(); });
    EXPECT_TRUE(Sees(isClear, 6)) << "He may shoot at what is too far off for them.";
    // The droid moved for its leader's sake and not because it took up the fight itself.
    EXPECT_FALSE(droid->IsInCombat());
    game.Do([&] {
        network->Destroy(distant->object);
        leader->transform.SetRotation(Quaternion::Euler(0, 90, 0));
    });

    const Ref<TalvecAISystem> enemy = Dummy("ArthromahreBoss", {20, 0, 0});
    // The leader now looks along x, towards the new enemy, and this puts the droid 2 in front of
    // him and 0.3 aside, in his line of fire.
    game.Do([&] { droid->transform.SetPosition({2, 0, 0.3f}); });
    EXPECT_TRUE(Sees([&] { return Lost(*enemy) > 0; }));
    EXPECT_TRUE(Sees(isClear, 8)) << "also while they shoot";
    game.Do([&] {
        // Twenty seconds are far more than the checks below need, so the wait after a kill cannot
        // run out in the middle of them.
        for (const auto& unit : {droid, second, third})
            unit->DeathDelayMin = unit->DeathDelayMax = 20;
        // Only 1.2 from the leader, so it has to move again, this time with its enemy dead.
        droid->transform.SetPosition({1.2f, 0, 0.3f});
        enemy->IsDead = true;
    });
    EXPECT_TRUE(Sees([&] { return droid->DeathDelayActive; }));
    EXPECT_TRUE(Sees(isClear, 3)) << "and while they look out for the next enemy";
}

// Sixty-four droids stand in a square of eight by eight, 1.3 apart, from -4.5 to 4.6 on both axes,
// with the player in their midst.
TEST_F(Orders, ACrowdAroundAPlayerComesToRest) {
    const Ref<ZelvorCharacter> player = Spawn<ZelvorCharacter>("PlayerAvatar", {});
    game.Do([&] { player->object.Get<SetupPlayerAvatar>()->Destroy(); });
    std::vector<Ref<TalvecAISystem>> crowd;
    for (int i = 0; i < 64; ++i)
        crowd.push_back(Spawn("CombatDroid", {1.3f * float(i % 8) - 4.5f, 0, 1.3f * float(i / 8) - 4.5f}));
    peers.Run(12);
    std::vector<Vector3> places;
    for (const auto& unit : crowd)
        places.push_back(unit->transform.Position());
    // The largest distance of anybody from the place held after 12 seconds. It is taken once a
    // second and not just at the end, so that one who wanders off and comes back counts too.
    float farthest = 0;
    for (int second = 0; second < 5; ++second) {
        peers.Run(1);
        for (std::size_t i = 0; i < crowd.size(); ++i)
            farthest = std::max(farthest, Apart(*crowd[i], places[i]));
    }
    EXPECT_LT(farthest, 0.5f) << "nobody pushes in vain to get out of his way";
}

TEST_F(Orders, AFollowerThatCannotStepAsideGoesAheadOfItsLeader) {
    const Ref<ZelvorCharacter> leader = Spawn<ZelvorCharacter>("PlayerAvatar", {});
    game.Do([&] {
        leader->object.Get<SetupPlayerAvatar>()->Destroy();
        // A dead end, with his back to the wall.
        const auto build = [](Vector3 centre, Vector3 size) {
            const Ref<SceneObject> wall = CreateEmpty("Wall");
            wall->transform.SetPosition(centre);
            wall->Add<Obstacle>()->size = size;
        };
        // The side walls leave 1.75 free on either side of the middle, and the back wall begins 1
        // behind it. Getting more than 1.5 aside would leave 0.25 to stand in.
        build({-2, 1, 4}, {0.5f, 3, 16});
        build({2, 1, 4}, {0.5f, 3, 16});
        build({0, 1, -1.5f}, {5, 3, 1});
        droid->transform.SetPosition({0, 0, 1});
    });
    peers.Run(1);
    Give([&](auto& unit) { unit.FollowUnit(leader->id, false); });
    // Between these walls, more than 3 from the leader can only be in front of him.
    EXPECT_TRUE(Sees([&] { return Apart(*droid, {}) > 3; }, 6));
    peers.Run(3);
    EXPECT_GT(Apart(*droid, {}), 3) << "and stays there";
}

TEST_F(Orders, AnAttackOrderOutlastsTheWordsOfOtherPeers) {
    const Ref<TalvecAISystem> near = Dummy("BugModel2AI", {8, 0, 0}),
                              wanted = Dummy("BugModel2AI", {0, 0, 20});
    for (const auto& dummy : {near, wanted}) {
        game.Do([&] { dummy->ShareState(); });
        peers.Run(0.2f);
        // Bob's copy gets the flag by hand, after time enough for the shared state to arrive.
        In<TalvecAISystem>(bob, dummy->id)->isPosessed = true;
    }
    // It first picks the nearer enemy by itself. Without that, the order would have no choice of
    // its own to overrule and the rest would prove nothing.
    ASSERT_TRUE(Sees([&] { return Lost(*near) > 0; }));
    Give([&](auto& unit) { unit.AttackEnemy(wanted->id); });
    peers.Run(4);
    EXPECT_EQ(droid->TargetTalvec, wanted);
    // Each peer has its own object for the same enemy, so Bob's is looked up by id before the two
    // are compared.
    EXPECT_EQ(copy->TargetTalvec, In<TalvecAISystem>(bob, wanted->id));
    EXPECT_GT(Lost(*wanted), 0);
}

TEST_F(Orders, WhatItMissesFiveTimesAllLeaveAloneUnlessItWasOrdered) {
    const Ref<TalvecAISystem> enemy = Dummy("BugModel2AI", {0, 0, 20});
    game.Do([&] { enemy->ShareState(); });
    peers.Run(0.2f);
    In<TalvecAISystem>(bob, enemy->id)->isPosessed = true;
    // Reports five shots in a row that hit nothing, without waiting for real ones.
    const auto miss = [&] {
        game.Do([&] {
            for (int shot = 0; shot < 5; ++shot)
                droid->ProjectileHasCollided(false);
        });
    };
    ASSERT_TRUE(Sees([&] { return Lost(*enemy) > 0; }));
    miss();
    // Expects failure: for four seconds the droid must not take up any target, although the enemy
    // is still there.
    EXPECT_FALSE(Sees([&] { return bool(droid->CurrentTarget); }, 4));
    // The same five misses follow, but now under an order, and the target has to stay.
    Give([&](auto& unit) { unit.AttackEnemy(enemy->id); });
    miss();
    EXPECT_EQ(droid->TargetTalvec, enemy);
}

TEST_F(Orders, ADroidTakesOneResearchedWeaponWhichHitsHarderAndOutlastsItsOwner) {
    using Weapon = UnitsWeaponController::WeaponType;
    // The droids stand 40 apart in x, each with an enemy of its own later on. The first keeps the
    // default weapon and is the yardstick for the others.
    const struct {
        const char* upgrade;
        int tech;
        Weapon weapon;
        float x;
    } cases[] = {{"", -1, Weapon::Default, -40},
                 {"TalvecAK5", 15, Weapon::AK5, 0},
                 {"TalvecFlamer", 14, Weapon::Flamer, 40}};
    game.Do([&] { network->Destroy(droid->object); });
    peers.Remove(bob);
    std::vector<int> droids;
    for (const auto& test : cases) {
        const auto upgrades = Spawn<UpgradeController>("CombatDroid", {test.x, 0, 0});
        droids.push_back(upgrades->object.Get<ZelvorActor>()->id);
        game.Do([&] {
            AppSettings::instance->unlockedTech = {test.tech};
            EXPECT_EQ(upgrades->Offers().size(), *test.upgrade ? 1u : 0u);
            upgrades->Upgrade(test.upgrade);
        });
    }
    peers.Run(5.5f);
    game.Do([&] {
        AppSettings::instance->unlockedTech = {14, 15};
        // With both techs unlocked, the first droid still has two to choose from. Those who took a
        // weapon are offered nothing more.
        for (std::size_t i = 0; i < droids.size(); ++i)
            EXPECT_EQ(ZelvorActor::Find(droids[i])->object.Get<UpgradeController>()->Offers().size(),
                      i ? 0u : 2u);
    });

    // Ownership passes on twice. Dan joins when the first owner has already gone, and then Cat
    // leaves too, so the weapons have to survive both changes.
    TestGame& cat = Join("Cat");
    peers.Run(0.5f);
    peers.Remove(game);
    TestGame& dan = Join("Dan");
    peers.Run(0.5f);
    peers.Remove(cat);
    peers.Run(0.3f);
    std::vector<Ref<TalvecAISystem>> enemies;
    dan.Do([&] {
        for (const auto& test : cases) {
            enemies.push_back(network->Create("ArthromahreBoss", {test.x, 0, 14}, {})->Get<TalvecAISystem>());
            enemies.back()->isPosessed = true;
            // So much health that nobody dies within the 15 seconds and the losses can be
            // compared.
            enemies.back()->StartingHealth = enemies.back()->CurrentHealth = 100000;
        }
    });
    peers.Run(15);
    // Needed for the comparison below: if nobody had fired, 0 would be at least 1.2 times 0 and
    // the test would pass.
    EXPECT_GT(Lost(*enemies[0]), 250);
    for (std::size_t i = 0; i < droids.size(); ++i) {
        EXPECT_EQ(In<UnitsWeaponController>(dan, droids[i])->currentWeapon, cases[i].weapon);
        // If the default weapon did 300, the two others must each have done at least 360.
        EXPECT_GE(Lost(*enemies[i]), Lost(*enemies[0]) * (i ? 1.2 : 1)) << cases[i].upgrade;
    }

    // The droid goes before Eve joins, so a gun it left behind would turn up in her world.
    dan.Do([&] { network->Destroy(ZelvorActor::Find(droids[1])->object); });
    TestGame& eve = Join("Eve");
    peers.Run(0.5f);
    eve.Do([] { EXPECT_TRUE(FindAll<VRGunHandler>().empty()); });
}

TEST_F(Orders, ADroidSkipsItsAttacksUntilItsGunIsThere) {
    UnitsWeaponController& weapons = *droid->object.Get<UnitsWeaponController>();
    game.Do([&] { weapons.MountWeapon(UnitsWeaponController::WeaponType::AK5); });
    peers.Run(0.3f);
    // Takes the gun out of the droid's hands but keeps it, so that the same one can be put back
    // below.
    const Ref<VRGunHandler> gun = std::exchange(weapons.equippedWeapon, nullptr);
    const Ref<TalvecAISystem> enemy =
        Dummy("ArthromahreBoss", droid->transform.Position() + Vector3{0, 0, 12});
    // Wait for an attack to begin, or the unhurt enemy below might only mean that the droid never
    // tried.
    ASSERT_TRUE(Sees([&] { return droid->Attacking; }, 6));
    peers.Run(2);
    EXPECT_EQ(Lost(*enemy), 0);
    weapons.equippedWeapon = gun;
    EXPECT_TRUE(Sees([&] { return Lost(*enemy) > 0; }, 6));
}

TEST_F(Orders, ItGuardsAPlaceUntilItIsToldSomethingElse) {
    Give([](auto& unit) { unit.DefendArea({10, 0, 0}); });
    peers.Run(5.5f);
    EXPECT_EQ(droid->BehaviorRef, UnitTuning::CurrentBehavior::Companion);
    const Ref<TalvecAISystem> enemy = Dummy("BugModel2AI", {39.5f, 0, 0});
    peers.Run(0.2f);
    In<TalvecAISystem>(bob, enemy->id)->isPosessed = true;
    // Brings the enemy from 29.5 to 27 away from the guarded place, and the droid is expected to
    // engage it there.
    game.Do([&] { enemy->m_NavMeshAgent->Warp({37, 0, 0}); });
    EXPECT_TRUE(Sees([&] { return Lost(*enemy) > 0; }));
    game.Do([&] { network->Destroy(enemy->object); });
    EXPECT_TRUE(BothReach({10, 0, 0}));

    Give([](auto& unit) { unit.DefendArea({10, 0, 10}); });
    peers.Run(1);
    // Comes one second into the walk to the new post. Had that post not been forgotten, the droid
    // would not be at the origin after seven seconds.
    Give([](auto& unit) { unit.Move({0, 0, 0}); });
    peers.Run(7);
    EXPECT_TRUE(BothReach({}, 2, 0));
}

TEST_F(Orders, ItFollowsAndPatrolsAlsoWhenToldSoOnTheMove) {
    const Ref<TalvecAISystem> leader = Spawn("CombatDroid", {5, 0, 0});
    Give([](auto& unit) { unit.Move({-40, 0, 0}); });
    // Follows at once on an order to walk the other way, to -40 while the leader goes to 40. If
    // the first order won, the droid would end up far from him.
    Give([&](auto& unit) { unit.FollowUnit(leader->id, true); });
    game.Do([&] { leader->object.Get<ControllableActor>()->Move({40, 0, 0}); });
    EXPECT_TRUE(BothReach({40, 0, 0}, 7.5f));
    // True if the leader is anywhere in the front half of its view. Both the droid and its copy
    // must come to look elsewhere.
    const auto staresAtLeader = [&](const TalvecAISystem& one) {
        return Angle(one.transform.Forward(), leader->transform.Position() - one.transform.Position()) < 90;
    };
    EXPECT_TRUE(Sees([&] { return !staresAtLeader(*droid) && !staresAtLeader(*copy); }, 5));

    const Vector3 points[] = {{30, 0, 10}, {20, 0, 10}};
    for (const Vector3 point : points)
        Give([&](auto& unit) { unit.SetWaypoints(point); });
    // The legs go to the first point, the second and the first again. The third one shows that the
    // patrol goes round and does not end at its last point.
    for (int leg = 0; leg < 3; ++leg)
        EXPECT_TRUE(BothReach(points[leg % 2], 3));
}

TEST_F(Orders, OnlyItsOwnerCommandsRepairsAndRecyclesIt) {
    // Bob tries to move, recycle and destroy what is not his. None of it may have an effect, on
    // his side or on the owner's.
    bob.Do([&] {
        copy->object.Get<ControllableActor>()->Move({20, 0, 0});
        copy->object.Get<ControllableActor>()->Recycle(false);
        copy->TakeDamage(9999, DamageType::Bullet, 0, nullptr, nullptr);
    });
    game.Do([&] { droid->TakeDamage(10, DamageType::Bullet, 0, nullptr, nullptr); });
    peers.Run(1);
    EXPECT_TRUE(BothReach({}, 1, 0));

    Give([&](auto& unit) {
        // The cost fits the 10 points of damage done by the owner. Bob's 9999 must not be in it.
        EXPECT_EQ(unit.CalculateRepairCost(), 5);
        EXPECT_EQ(unit.CalculateRecycleValue(), 60);
        // Far more than is missing. The check below wants a loss of exactly 0, so the surplus must
        // not count.
        unit.AddHPBase(1e9f, false);
    });
    EXPECT_TRUE(Sees([&] { return Lost(*copy) == 0; }, 1));
    Give([](auto& unit) { unit.Recycle(false); });
    EXPECT_TRUE(Sees([&] { return !copy; }, 1));
}

TEST_F(Orders, AnAllysRepairHoldsOnAllSides) {
    game.Do([&] { droid->TakeDamage(50, DamageType::Bullet, 0, nullptr, nullptr); });
    // The word on which health all agree is on its way.
    peers.Run(1.05f);
    // The repair is made on the copy while an older figure for the health is under way. That
    // figure must not undo it on either side.
    bob.Do([&] { copy->object.Get<ControllableActor>()->AddHPBase(1e9f, false); });
    peers.Run(2);
    EXPECT_EQ(Lost(*droid), 0);
    EXPECT_EQ(Lost(*copy), 0);
}

TEST_F(Orders, ANewcomerWhoBecomesMasterCarriesOn) {
    const Ref<TalvecAISystem> alien = Spawn("BugModel2AI", {-40, 0, -38});
    game.Do([&] {
        alien->damageBonus = 1;
        alien->TalvecEventsManagerComponent->SetDestinationPosition({-40, 0, 0});
    });
    // With Bob gone, Cat is the only one left to take over when the first peer leaves.
    peers.Remove(bob);
    Give([](auto& unit) { unit.DefendArea({30, 0, 0}); });
    peers.Run(1);
    // The ids are noted while the first peer is still there, since its objects cannot be used to
    // find those of Cat.
    const int droidId = droid->id, alienId = alien->id;
    TestGame& cat = Join("Cat");
    peers.Run(0.5f);
    peers.Remove(game);

    const Ref<TalvecAISystem> heir = In<TalvecAISystem>(cat, droidId),
                              biter = In<TalvecAISystem>(cat, alienId);
    // Time is run with an eye on Cat's world, as the first peer has left. Both units must finish
    // walks they were sent on before she joined.
    EXPECT_TRUE(
        peers.RunUntil(cat, [&] { return Apart(*heir, {30, 0, 0}) < 2 && Apart(*biter, {-40, 0, 0}) < 5; }));
    EXPECT_EQ(heir->BehaviorRef, UnitTuning::CurrentBehavior::Companion);
    EXPECT_EQ(biter->damageBonus, 1);
}

}  // namespace
