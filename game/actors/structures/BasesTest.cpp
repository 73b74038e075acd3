/*
 * Plays out small battles and economies on simulated peers and checks what comes of them. The
 * fixture `Bases` sets the scene: `Build` puts up an active structure, `Send` an alien with a
 * goal. A test then lets time run, or waits with `Sees` until something holds, and reads health,
 * places or missing objects. The last test stands apart: it takes a `Story` of several players,
 * removes some of them, and compares what the remaining ones report.
 */
#include <gmock/gmock.h>

#include "engine/content/Templates.h"
#include "engine/objects/Find.h"
#include "game/actors/AskMatch.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/minerals/CollectorAI.h"
#include "game/actors/minerals/MineralExtractor.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/turrets/HomingMissile.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/testing/Story.h"
#include "game/units/testing/Arena.h"
#include "game/vehicles/guns/K2Cannons.h"
#include "game/weapons/explosives/ProximityBomb.h"

namespace {

class Bases : public Arena {
protected:
    Ref<ZelvorStructure> Build(const std::string& name, Vector3 place, float heading = 0) {
        Ref<ZelvorStructure> made;
        game.Do([&] {
            made = network->Create(name, place, Quaternion::Euler(0, heading, 0))->Get<ZelvorStructure>();
            made->ActivateStructure();
        });
        return made;
    }
    Ref<TalvecAISystem> Send(const std::string& name, Vector3 from, Ref<ZelvorActor> goal) {
        const Ref<TalvecAISystem> alien = Spawn(name, from);
        // This is only where it heads by default; a thing that it sees on the way can still draw
        // it off.
        alien->defaultTargetTransform = goal->object;
        return alien;
    }
};

TEST_F(Bases, BitersWalkRoundAWallBreakThroughARingAndDestroyWhatIsBehind) {
    const Ref<ZelvorStructure> bunker = Build("Bunker", {-25, 0, 0}), lone = Build("Wall", {-25, 0, 12});
    const Ref<ZelvorStructure> gate = Build("WarpGate", {25, 0, 0});
    // Ten walls, one every 36 degrees on a circle of radius 6.2, so the centres of neighbours lie
    // about 3.8 apart. Each is turned by its own heading and so faces away from the gate.
    std::vector<Ref<ZelvorStructure>> ring;
    for (int heading = 0; heading < 360; heading += 36)
        ring.push_back(Build("Wall",
                             Vector3{25, 0, 0} + Quaternion::Euler(0, float(heading), 0).Forward() * 6.2f,
                             float(heading)));
    // The structures get a second of frames before their health is overwritten. Both values become
    // 60, so that each counts as whole and falls within the time allowed below.
    peers.Run(1);
    game.Do([] {
        for (const Ref<ZelvorStructure>& structure : FindAll<ZelvorStructure>())
            structure->CurrentHealth = structure->StartingHealth = 60;
    });
    // Three biters for each goal, starting 30 away. The lone wall at 12 stands across the straight
    // way to the bunker, and the ring closes off the gate.
    for (const float x : {-1.5f, 0.0f, 1.5f}) {
        // Left to itself it would bite the first thing that it sees.
        const Ref<TalvecAISystem> led = Send("BugModel2AI", {-25 + x, 0, 30}, bunker);
        game.Do([&] { led->TalvecEventsManagerComponent->SetCombatTarget(bunker->object); });
        Send("BugModel2AI", {25 + x, 0, 30}, gate);
    }
    // A reference to a destroyed structure turns empty, so an empty one counts as fallen, and must
    // be tested before `IsDead` is read.
    const auto hasFallen = [](const Ref<ZelvorStructure>& structure) {
        return !structure || structure->IsDead;
    };
    ASSERT_TRUE(Sees([&] { return Lost(*bunker) > 0; }));
    // Read as soon as the bunker is first hurt: by then the biters have passed the wall, and an
    // untouched wall shows that they went round it.
    EXPECT_EQ(Lost(*lone), 0);
    ASSERT_TRUE(Sees([&] { return hasFallen(gate) && hasFallen(bunker); }, 60));
    // At least one wall has to fall, but no more than four of the ten: they make a gap and go
    // through, and do not tear down the whole ring.
    EXPECT_THAT(std::ranges::count_if(ring, hasFallen), testing::AllOf(testing::Gt(0), testing::Lt(5)));
}

TEST_F(Bases, ASamDownsInsectsAndLeavesRunnersAlone) {
    const Ref<ZelvorStructure> sam = Build("SAM", {});
    // The insect is sent at it, and must not be able to end the test by destroying it.
    sam->isIndestructible = true;
    // The runner stands about 18 away and the insect starts about 51 away, so it is not distance
    // that spares the runner.
    const Ref<TalvecAISystem> runner = Dummy("BugModel2AI", {-10, 0, 15}),
                              insect = Send("Insect", {10, 0, 50}, sam);
    EXPECT_TRUE(Sees([&] { return insect->IsDead; }));
    EXPECT_EQ(Lost(*runner), 0);
}

TEST_F(Bases, ACollectorMakesThreeTripsThoughItsMasterLeaves) {
    Build("WarpGate", {})->isIndestructible = true;
    // Owned by the room and not by the first peer, which leaves further down.
    game.Do([] { network->Create("Minerals", {0, 0, 18}, {}, OwnedBy::Room); });
    const int id = Spawn("Collector", {6, 0, 8})->id;
    peers.Run(6);
    // Bob comes when the collector has had six seconds to work, so he takes over a trip that may
    // be half done.
    TestGame& bob = Join("Bob");
    peers.Run(0.5f);
    const Ref<CollectorAI> miner = In<CollectorAI>(bob, id);
    // Set on Bob's copy, because from the removal of the other peer on it is his that does the
    // work.
    miner->timeToCollect = 0.5f;
    peers.Remove(game);
    // One trip is the mineral appearing near the deposit and vanishing near the gate. The two are
    // 18 apart and the limits 7 and 8 add up to 15, so no single place can satisfy both checks.
    for (int trip = 0; trip < 3; ++trip) {
        ASSERT_TRUE(peers.RunUntil(bob, [&] { return miner->mineral->IsActive(); }));
        EXPECT_LT(Apart(*miner, {0, 0, 18}), 7) << trip;
        ASSERT_TRUE(peers.RunUntil(bob, [&] { return !miner->mineral->IsActive(); }));
        EXPECT_LT(Apart(*miner, {}), 8) << trip;
    }
}

TEST_F(Bases, AMechFiresMissilesInTurnAtWhatIsNotTooNear) {
    Spawn("Mech", {-30, 0, 0});
    Dummy("BugModel2AI", {-30, 0, 5});
    // At a distance of 5 the target is too near, so three seconds must pass without a missile. The
    // second mech has its target at 20.
    EXPECT_FALSE(Sees([] { return bool(FindFirst<HomingMissile>()); }, 3));

    Spawn("Mech", {35, 0, 30});
    const Ref<TalvecAISystem> target = Dummy("BugModel2AI", {35, 0, 50});
    std::vector<bool> fromTheRight;
    for (int missile = 0; missile < 2; ++missile) {
        ASSERT_TRUE(Sees([] { return bool(FindFirst<HomingMissile>()); }, 8));
        // Mech and target share x = 35, so the side of that line on which the missile is found
        // tells which launcher it left.
        game.Do([&] { fromTheRight.push_back(FindFirst<HomingMissile>()->transform.Position().x > 35); });
        // Its cannon may hit in the same frame.
        int before = Lost(*target);
        // Each check measures only the loss since the check before it, so small hits cannot add up
        // to a missile. With `before` at 40, readings of 55 and then 310 give steps of 15 and 255,
        // and only the second passes.
        ASSERT_TRUE(Sees([&] { return Lost(*target) - std::exchange(before, Lost(*target)) >= 250; }, 2));
        peers.Run(3);
    }
    EXPECT_NE(fromTheRight[0], fromTheRight[1]);
}

TEST_F(Bases, ATrapWaitsUntilItIsShot) {
    const Ref<ZelvorActor> trap = Spawn<ZelvorActor>("BoobyTrap", {});
    const Ref<TalvecAISystem> alien = Dummy("BugModel2AI", {2, 0, 0});
    peers.Run(2);
    // Two seconds with an alien 2 away do not set it off; the damage dealt next does.
    EXPECT_EQ(Lost(*alien), 0);
    game.Do([&] { trap->TakeDamage(50, DamageType::Bullet, 0, alien->object, nullptr); });
    peers.Run(0.5f);
    EXPECT_GT(Lost(*alien), 200);
    EXPECT_FALSE(trap);
}

TEST_F(Bases, EveryRowOfTheTableHasItsTemplatesAndABatteryKeepsItsTimetable) {
    Ref<K2Cannons> battery;
    game.Do([&] {
        for (const StructureData& row : AppSettings::instance->structuresConfig.structures) {
            // The row's id spreads them out along x, 3 apart: id 4 stands at -18.
            const Ref<ZelvorActor> made =
                network->Create(row.prefab, {-30 + 3.0f * float(row.id), 0, 30}, {})->Get<ZelvorActor>();
            // Units carry their name in `talvecRef`, everything else in `actorName`.
            EXPECT_EQ(made->talvecRef ? made->talvecRef->AIName : made->actorName, row.name);
            EXPECT_TRUE(Template(row.previsPrefab));
            if (row.health > 0)
                EXPECT_EQ(made->StartingHealth, row.health) << row.name;
            if (row.actorType == "Structure" && row.supply > 0)
                EXPECT_EQ(NameOf(made->actorNameId), row.name)
                    << "The limit of armies counts it by its kind.";
            if (const Ref<ProximityBomb> bomb = made->object.Get<ProximityBomb>())
                EXPECT_EQ(bomb->damage, row.blast) << row.name;
        }
        battery = Create(*Template("K2Cannons"))->Get<K2Cannons>();
        // Shortened before its first frame, so that the checks can follow at 0.6, 6.1 and 6.7
        // seconds: cannons firing, then cannons dark and laser on, then laser off.
        battery->initialShotTimer = battery->initialLaserShotTimer = 0.5f;
    });
    peers.Run(0.6f);
    EXPECT_TRUE(battery->cannonLight->IsActive() && battery->shotVFX[0]->IsActive());
    peers.Run(5.5f);
    EXPECT_TRUE(!battery->cannonLight->IsActive() && battery->laserVFX[0]->IsActive());
    peers.Run(0.6f);
    EXPECT_FALSE(battery->laserVFX[0]->IsActive());
}

TEST(SharedBase, AllWhoStayAgreeAfterWavesAJoinerAndTheLossOfBuilderAndMaster) {
    Story story;
    // Late messages and unequal frame rates keep the peers from agreeing merely because they run
    // in step.
    story.peers.Weather() = {.delay = 0.05f};
    Story::Player &ann = story.Host("Ann"), &bob = story.Join("Bob", "Ann"), &cat = story.Join("Cat", "Ann");
    for (const auto& [player, rate] : {std::pair{&ann, 72.0f}, {&bob, 90.0f}, {&cat, 120.0f}})
        story.peers.SetFrameRate(player->game, rate);
    // Runs on the builder's own peer, so that the structures start out with different owners.
    const auto build = [](Story::Player& builder, const char* name, Vector3 place, const char* upgrade = "") {
        builder.game.Do([&] {
            const Ref<SceneObject> made = network->Create(name, place, {});
            AskMatch::SetUpStructure(*made->Get<ZelvorActor>(), 0);
            if (*upgrade)
                made->Get<UpgradeController>()->Upgrade(upgrade);
        });
    };
    const auto deposits = [] {
        int sum = 0;
        for (const Ref<MineralSource>& deposit : FindAll<MineralSource>())
            sum += deposit->currentResources;
        return sum;
    };
    // Read before the extractor is built, as the final sums are measured against it.
    const int before = ann.Ask(deposits);
    build(ann, "Turret", {-4, 0, 4}, "FasterFireRateL1");
    build(bob, "Turret", {4, 0, 4}, "ReinforcedArmorL1");
    build(bob, "Wall", {-2, 0, 26});
    build(cat, "MineralExtractor", ann.Ask([] { return FindFirst<MineralSource>()->transform.Position(); }));
    ann.game.Do([] {
        // Has to be set before the game starts: it holds back the match's own waves, so that only
        // those sent here arrive.
        GameControllerBase::instance->waveManager->gameStartCoolDown = 1000;
        GameControllerBase::instance->StartGameBase();
    });
    const auto sendWave = [&](Story::Player& master) {
        master.game.Do([] {
            for (const float x : {-4.0f, -2.0f, 0.0f})
                network->Create("BugModel2AI", {x, 0, 30}, {}, OwnedBy::Room)
                    ->Get<TalvecAISystem>()
                    ->defaultTargetPosition = {0, 0, -5};
        });
    };
    sendWave(ann);
    story.peers.Run(4);
    // Dan arrives four seconds into the wave and has to learn of damage and upgrades that came
    // about before him. Then Bob, who built two of the structures, leaves, and after him Ann, the
    // host.
    Story::Player& dan = story.Join("Dan", "Ann");
    story.peers.Remove(bob.game);
    story.peers.Remove(ann.game);
    ASSERT_TRUE(cat.Sees([] { return network->Room().IsMaster(); }));
    sendWave(cat);
    ASSERT_TRUE(cat.Sees([] { return livingActors->OthersWithin(0, {}, 60).empty(); }));
    // Extractors stop on both peers first; otherwise the deposits could change between one
    // question and the next.
    for (Story::Player* player : {&cat, &dan})
        player->game.Do([] { FindFirst<MineralExtractor>()->SetEnabled(false); });
    // Far longer than the delay of 0.05, so messages still under way arrive before the peers are
    // compared.
    story.peers.Run(1.5f);

    const auto base = [] {
        std::vector<std::array<int, 5>> rows;
        for (const Ref<ZelvorStructure>& one : FindAll<ZelvorStructure>()) {
            const Ref<UpgradeController> upgrades = one->object.Get<UpgradeController>();
            rows.push_back({one->id, one->CurrentHealth, one->StartingHealth, one->teamId,
                            upgrades ? upgrades->level : 0});
        }
        return rows;
    };
    // The count comes first, because two empty lists would agree as well.
    EXPECT_THAT(cat.Ask(base), testing::SizeIs(5));
    EXPECT_EQ(cat.Ask(base), dan.Ask(base));
    EXPECT_EQ(cat.Ask(deposits), dan.Ask(deposits));
    EXPECT_LT(cat.Ask(deposits), before);
    // Nothing may be lost or counted twice when the master changes: if the deposits fell from 1000
    // to 940, the statistics must say 60.
    EXPECT_EQ(cat.Ask([] { return GameControllerBase::instance->Stats.GatheredResources; }),
              before - cat.Ask(deposits));
}

}  // namespace
