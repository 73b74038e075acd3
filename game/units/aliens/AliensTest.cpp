#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/objects/Find.h"
#include "engine/paths/Obstacle.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scenery/Model.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/turrets/LineOfFire.h"
#include "game/match/TestMatch.h"
#include "game/units/aliens/BattlefrontCommander.h"
#include "game/units/aliens/EnemyJumpController.h"
#include "game/units/aliens/EnemyRollController.h"
#include "game/units/aliens/JumpEnemyPathChecker.h"
#include "game/units/shells/ExplosiveProjectile.h"
#include "game/units/testing/Arena.h"
#include "game/weapons/effects/DamageableComponent.h"

namespace {

using Aliens = Arena;

TEST_F(Aliens, ALeapIsTheMastersAndHurtsOnce) {
    TestGame& bob = Join("Bob");
    const Ref<ZelvorActor> gate = Spawn<ZelvorActor>("WarpGate", {});
    const Ref<TalvecAISystem> leaper = Spawn("BugModel2AIL2", {0, 0, 18});
    leaper->MeleeAttacks.clear();
    const Ref<EnemyJumpController> legs = leaper->object.Get<EnemyJumpController>();
    ASSERT_TRUE(Sees([&] { return legs->isJumping; }));
    const Ref<EnemyJumpController> copy = In<EnemyJumpController>(bob, leaper->id);
    EXPECT_TRUE(Sees([&] { return copy->isJumping && copy->transform.Position().y > 0.5f; }, 1));
    EXPECT_TRUE(Sees([&] { return !legs->isJumping && !copy->isJumping; }, 4));
    peers.Run(1);
    EXPECT_EQ(Lost(*gate), legs->jumpDamage);
    EXPECT_LT(Apart(*copy, leaper->transform.Position()), 1);
    game.Do([&] { EXPECT_TRUE(leaper->m_NavMeshAgent->IsOnGround()); });
}

TEST_F(Aliens, ALeaperThatIsWalledInJumpsOut) {
    game.Do([] {
        const Ref<SceneObject> wall = CreateEmpty("Wall", {.position = Vector3{0, 0.5f, 0}});
        wall->transform.SetLocalScale({220, 1, 1});
        wall->Add<Obstacle>();
    });
    peers.Run(0.5f);
    const Ref<TalvecAISystem> leaper = Spawn("BugModel2AIL2", {0, 0, 8});
    game.Do([&] { leaper->TalvecEventsManagerComponent->SetDestinationPosition({0, 0, -30}); });
    EXPECT_TRUE(Sees([&] { return Apart(*leaper, {0, 0, -30}) < 5; }));

    // A leap may also end where no way leads on, long after it has found its first one.
    const Ref<EnemyJumpController> legs = leaper->object.Get<EnemyJumpController>();
    ASSERT_TRUE(Sees([&] { return leaper->object.Get<JumpEnemyPathChecker>()->pathFounded; }, 5));
    game.Do([&] {
        leaper->TalvecEventsManagerComponent->SetDestinationPosition({0, 0, 30});
        legs->JumpBase(Vector3::Up, legs->jumpForce / 2);
    });
    EXPECT_TRUE(Sees([&] { return Apart(*leaper, {0, 0, 30}) < 5; }));

    // In a wave it is about the base, wherever it was sent before.
    game.Do([&] {
        leaper->goToTheBase = true;
        leaper->defaultTargetTransform = CreateEmpty("Base", {.position = Vector3{0, 0, -30}});
        legs->JumpBase(Vector3::Up, legs->jumpForce / 2);
    });
    EXPECT_TRUE(Sees([&] { return Apart(*leaper, {0, 0, -30}) < 5; }));
}

TEST_F(Aliens, OnlyTheMastersKeyInGodModeMakesOneLeap) {
    TestGame& bob = Join("Bob");
    const Ref<EnemyJumpController> legs = Spawn<EnemyJumpController>("BugModel2AIL2", {});
    const struct {
        TestGame& peer;
        bool isGod, leaps;
    } cases[] = {{game, false, false}, {bob, true, false}, {game, true, true}};
    for (const auto& one : cases) {
        one.peer.Do([&] {
            const auto keys = std::make_shared<ScriptedInput>();
            input->sources = {keys};
            keys->Do({.seconds = 0.1f, .hold = {Key::J}});
            AppSettings::instance->GodMode = one.isGod;
        });
        EXPECT_EQ(Sees([&] { return legs->isJumping; }, 0.5f), one.leaps);
    }
}

TEST_F(Aliens, OneThatNeverLandsOrFindsNoWayDiesOnceForAll) {
    TestGame& bob = Join("Bob");
    game.Do([] {
        const Ref<SceneObject> wall = CreateEmpty("Wall", {.position = Vector3{0, 20, 0}});
        wall->transform.SetLocalScale({220, 40, 1});
        wall->Add<BoxCollider>();
        wall->Add<Obstacle>();
    });
    peers.Run(0.5f);
    const Ref<TalvecAISystem> lost = Spawn("BugModel2AIL2", {30, 0, 60}),
                              shutIn = Spawn("BugModel2AIL2", {0, 0, 8});
    game.Do([&] {
        lost->object.Get<EnemyJumpController>()->JumpBase({1, 1, 0}, 1000);
        shutIn->TalvecEventsManagerComponent->SetDestinationPosition({0, 0, -30});
    });
    peers.Run(0.1f);
    int deaths = 0;
    for (const Ref<TalvecAISystem>& alien : {lost, shutIn})
        In<TalvecAISystem>(bob, alien->id)->DeathEvent.Listen([&] { ++deaths; });
    EXPECT_FALSE(Sees([&] { return deaths > 0; }, 14.5f));
    EXPECT_TRUE(Sees([&] { return lost->IsDead; }, 1));
    EXPECT_FALSE(Sees([&] { return shutIn->IsDead; }, 14));
    EXPECT_TRUE(Sees([&] { return shutIn->IsDead; }, 4.5f));
    peers.Run(0.5f);
    EXPECT_EQ(deaths, 2);
}

TEST_F(Aliens, ARollerCannotBeHurtUntilItStandsAgain) {
    const Ref<TalvecAISystem> droid = Dummy("CombatDroid", {}), reaver = Spawn("Reaver", {0, 0, 34});
    const Ref<EnemyRollController> roll = reaver->object.Get<EnemyRollController>();
    const auto shoot = [&] {
        game.Do([&] { reaver->TakeDamage(10, DamageType::Bullet, 1, nullptr, nullptr); });
    };
    ASSERT_TRUE(Sees([&] { return roll->isRolling; }));
    shoot();
    EXPECT_TRUE(Sees([&] { return !roll->isRolling; }, 3));
    shoot();
    EXPECT_EQ(Lost(*reaver), 10);
    EXPECT_EQ(Lost(*droid), roll->jumpDamage);
    EXPECT_GT(reaver->transform.Up().y, 0.99f);
    EXPECT_TRUE(Sees([&] { return Lost(*droid) > roll->jumpDamage; }, 8));
}

TEST_F(Aliens, AShellHurtsOnceAndCanBeShotDown) {
    Join("Bob");
    const Ref<ZelvorActor> gate = Spawn<ZelvorActor>("WarpGate", {});
    Spawn("Scorpion_Big", {0, 0, 30});
    ASSERT_TRUE(Sees([&] { return Lost(*gate) > 0; }));
    peers.Run(0.5f);
    const int first = Lost(*gate);
    EXPECT_LE(first, 45);

    Ref<ExplosiveProjectile> shell;
    ASSERT_TRUE(Sees(
        [&] { return (shell = FindFirst<ExplosiveProjectile>()) && shell->transform.Position().y > 8; }));
    game.Do([&] {
        shell->object.Get<ZelvorActor>()->TakeDamage(1, DamageType::Bullet, 1, gate->object, nullptr);
    });
    EXPECT_FALSE(shell);
    peers.Run(2);
    EXPECT_EQ(Lost(*gate), first);
}

TEST_F(Aliens, ACorruptorTurnsUnitsUntilItDiesAlsoForNewcomers) {
    const Ref<TalvecAISystem> droid = Dummy("CombatDroid", {}), corruptor = Spawn("Corruptor", {0, 0, 20});
    droid->notifyAttack = true;
    ASSERT_TRUE(Sees([&] { return droid->teamId == ZelvorActor::AlienTeam; }));
    EXPECT_FALSE(droid->notifyAttack);
    EXPECT_TRUE(Sees([&] { return Apart(*corruptor, {}) > 30; }, 8));
    TestGame& bob = Join("Bob");
    peers.Run(0.3f);
    const Ref<TalvecAISystem> copy = In<TalvecAISystem>(bob, droid->id);
    EXPECT_EQ(copy->teamId, ZelvorActor::AlienTeam);
    EXPECT_NE(In<TalvecAISystem>(bob, corruptor->id)->AIAnimator->State(), "Birth");
    game.Do([&] { corruptor->TakeDamage(10000, DamageType::Bullet, 1, nullptr, nullptr); });
    EXPECT_TRUE(Sees([&] { return droid->teamId == 0 && copy->teamId == 0; }, 1));
    EXPECT_TRUE(droid->object.Get<ControllableActor>()->acceptsOrders);
    EXPECT_TRUE(droid->notifyAttack);
    EXPECT_FALSE(copy->notifyAttack);
}

TEST_F(Aliens, ANewcomerSeesAGuestsUnitTurnedWhoeverSpeaksFirst) {
    TestGame& bob = Join("Bob");
    int droid = 0;
    bob.Do([&] {
        const Ref<TalvecAISystem> unit = network->Create("CombatDroid", {}, {})->Get<TalvecAISystem>();
        unit->isPosessed = true;
        unit->StartingHealth = unit->CurrentHealth = 100000;
        droid = unit->id;
    });
    peers.Run(0.3f);
    const Ref<TalvecAISystem> corruptor = Spawn("Corruptor", {0, 0, 20});
    ASSERT_TRUE(Sees([&] { return ZelvorActor::Find(droid)->teamId == ZelvorActor::AlienTeam; }));
    // The master's word on the corruptor comes late.
    peers.SetFrameRate(game, 5);
    TestGame& carl = Join("Carl");
    peers.Run(0.5f);
    const Ref<TalvecAISystem> copy = In<TalvecAISystem>(carl, droid);
    EXPECT_EQ(copy->teamId, ZelvorActor::AlienTeam);
    game.Do([&] { corruptor->TakeDamage(10000, DamageType::Bullet, 1, nullptr, nullptr); });
    peers.Run(1);
    EXPECT_EQ(copy->teamId, 0);
}

TEST(AliensInAMatch, AnAmbushIsSprungOnceByWhoStepsIn) {
    Story story;
    Story::Player& ann = story.Alone();
    ann.game.Do([&] {
        network->Create("Ambush", {0, 0, 8}, Quaternion::Identity, OwnedBy::Room);
        GameControllerBase::instance->StartGameBase();
    });
    ASSERT_TRUE(ann.Plays(R"(
        wait 7
        expect count enemy is 0
        walk 0,0,8 1
        wait 3
        expect count enemy is 4)"));
}

TEST(AliensInAMatch, AMachineOfAWaveWearsTheirSkinAlsoForNewcomersAndTheReaverIsABoss) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    int bosses = 0;
    ann.game.Do([&] {
        TheDirector().externalSpawn = true;
        TheDirector().BossKilledEvent.Listen([&] { ++bosses; });
        TheHub().StartGameBase();
        for (const char* kind : {"Drone", "Reaver"})
            TheDirector().SpawnEnemy(kind, nullptr, nullptr, true);
    });
    const auto lookOfTheDrone = [] {
        const ZelvorActor& drone = *TheDirector().aliveEnemies.at(0);
        return std::pair(drone.teamId, drone.object.GetBelow<Model>()->accent);
    };
    const auto look = story.Join("Bob", "Ann").Ask(lookOfTheDrone);
    EXPECT_TRUE(look == ann.Ask(lookOfTheDrone));
    EXPECT_FALSE(look.second ==
                 ann.Ask([] { return Template("Drone")->GetBelow<Model>(Inactive::Include)->accent; }));
    ann.game.Do(SlayAllEnemies);
    EXPECT_TRUE(ann.Sees([&] { return bosses == 1; }, 1));
}

TEST_F(Aliens, ADrakeIsHitFromItsHeadToItsTailAndWings) {
    const Ref<TalvecAISystem> drake = Dummy("Drackmahre", {});
    peers.Run(1.5f);
    game.Do([&] {
        Skeleton& skeleton = *drake->object.GetBelow<Skeleton>();
        for (const char* bone : {"body", "neck1", "neck2", "neck3", "neck4", "head", "jaw", "forewing.L",
                                 "hand.L", "forewing.R", "hand.R", "tail2", "tail4"}) {
            const Vector3 place = skeleton.Object(skeleton.Find(bone))->transform.Position();
            const auto hit = FirstInLineOfFire(place + Vector3::Up * 20, -Vector3::Up, 21, nullptr);
            ASSERT_TRUE(hit) << bone;
            const int before = drake->CurrentHealth;
            DamageableComponent::ReceiverOn(hit->collider->object)
                ->TakeDamage(10, DamageType::Bullet, 0, nullptr, nullptr);
            EXPECT_EQ(drake->CurrentHealth, before - 10) << bone;
        }
    });
}

TEST_F(Aliens, AFlyerRisesOverGates) {
    game.Do([] {
        const Ref<SceneObject> gate = CreateEmpty("Gate", {.position = Vector3{0, 1, 0}});
        gate->SetTag("Gate");
        gate->Add<BoxCollider>()->SetTrigger(true);
    });
    const Ref<TalvecAISystem> insect = Spawn("Insect", {0, 0, 10});
    const float usual = insect->PreferredFlightHeight;
    game.Do([&] { insect->TalvecEventsManagerComponent->SetDestinationPosition({0, 0, -20}); });
    EXPECT_TRUE(Sees([&] { return insect->flyingRoot->transform.Position().y > usual + 2; }, 5));
    EXPECT_TRUE(Sees([&] { return insect->PreferredFlightHeight == usual; }, 5));
}

TEST_F(Aliens, AFlyerPassesOverALintelAndUnderARoof) {
    for (const float thickness : {2.0f, 30.0f}) {
        SCOPED_TRACE(thickness);
        const Ref<TalvecAISystem> flyer = Spawn("Insect", {0, 0, 20});
        const float usual = flyer->PreferredFlightHeight, bottom = usual - 1;
        Ref<SceneObject> lintel;
        game.Do([&] {
            lintel = CreateEmpty("Lintel", {.position = Vector3{0, bottom + thickness / 2, 0}});
            lintel->Add<BoxCollider>()->SetSize(Vector3{30, thickness, 1});
        });
        peers.Run(2);
        game.Do([&] { flyer->TalvecEventsManagerComponent->SetDestinationPosition({0, 0, -20}); });
        const Transform& body = flyer->flyingRoot->transform;
        EXPECT_TRUE(Sees([&] {
            const Vector3 place = body.Position();
            EXPECT_FALSE(std::abs(place.z) < 0.5f && place.y > bottom && place.y < bottom + thickness)
                << place.y;
            return place.z < -10;
        }));
        EXPECT_TRUE(Sees([&] { return flyer->PreferredFlightHeight == usual; }, 5));
        game.Do([&] {
            lintel->Destroy();
            flyer->object.Destroy();
        });
    }
}

TEST_F(Aliens, ABiterBehindAGateComesIntoViewOfTheTurretBeforeIt) {
    const Ref<ZelvorActor> gate = Spawn<ZelvorActor>("WarpGate", {});
    const Ref<ZelvorStructure> turret = Spawn<ZelvorStructure>("Turret", {0, 0, 18});
    game.Do([&] { turret->ActivateStructure(); });
    const Ref<TalvecAISystem> insect = Spawn("Insect", {0, 0, -7});
    ASSERT_TRUE(Sees([&] { return Lost(*gate) > 0; }));
    EXPECT_FALSE(insect->IsDead);
    EXPECT_TRUE(Sees([&] { return insect->IsDead; }, 45));
}

TEST_F(Aliens, AScorpionThatShootsOverAWallIsShotOverItToo) {
    game.Do([] {
        const Ref<SceneObject> wall = CreateEmpty("Wall", {.position = Vector3{0, 0.45f, 12}});
        wall->transform.SetLocalScale({10, 0.9f, 0.5f});
        wall->Add<BoxCollider>();
    });
    const Ref<ZelvorStructure> turret = Spawn<ZelvorStructure>("Turret", {});
    const Ref<TalvecAISystem> scorpion = Spawn("SmallScorpion", {0, 0, 14});
    ASSERT_TRUE(Sees([&] { return Lost(*turret) > 0; }));
    game.Do([&] { turret->ActivateStructure(); });
    EXPECT_TRUE(Sees([&] { return Lost(*scorpion) > 0; }, 5));
}

TEST_F(Aliens, ThoseInTheLineOfFireGoForTheFlanks) {
    game.Do([] { CreateEmpty("Commander")->Add<BattlefrontCommander>(); });
    const Ref<TalvecAISystem> shooter = Dummy("CombatDroid", {}), victim = Spawn("BugModel2AI", {0, 0, 20});
    const Ref<TalvecAISystem> behind = Spawn("BugModel2AI", {1, 0, 21}),
                              aside = Spawn("BugModel2AI", {18, 0, 10});
    peers.Run(1.2f);
    game.Do([&] { victim->TakeDamage(1000, DamageType::Bullet, 1, shooter->object, nullptr); });
    peers.Run(0.1f);
    EXPECT_FALSE(aside->evading);
    EXPECT_TRUE(behind->evading);
    EXPECT_GT(std::abs(behind->m_NavMeshAgent->Destination().x), 3);
    EXPECT_TRUE(Sees([&] { return !behind->evading && behind->Attacking; }, 9));
}

}  // namespace
