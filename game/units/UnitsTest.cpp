#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/objects/Find.h"
#include "engine/paths/Obstacle.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ragdolls/Ragdoll.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/match/TestMatch.h"
#include "game/multiplayer/avatars/SetupPlayerAvatar.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/TalvecAIProjectile.h"
#include "game/units/UnitAttacks.h"
#include "game/units/shells/Lob.h"
#include "game/units/testing/Arena.h"

namespace {

class Units : public Arena {
protected:
    void BuildWall(Vector3 centre, Vector3 size) {
        game.Do([&] {
            const Ref<SceneObject> wall = CreateEmpty("Wall", {.position = centre});
            wall->transform.SetLocalScale(size);
            wall->Add<BoxCollider>();
            wall->Add<Obstacle>();
        });
        peers.Run(0.3f);
    }
    void Hurt(ZelvorActor& victim, int damage, DamageType type, ZelvorActor& attacker) {
        game.Do([&] { victim.TakeDamage(damage, type, 1, attacker.object, attacker.object); });
    }
};

TEST_F(Units, WhoWaitsBeforeItsFirstShotThreatensOnceMeanwhile) {
    const Ref<TalvecAISystem> enemy = Dummy("Tank", {}), scorpion = Spawn("Scorpion_Big", {0, 0, 25});
    int threats = 0;
    bool threatened = false;
    const auto hasShot = [&] {
        const bool now = scorpion->AIAnimator->State() == "Warn";
        threats += now && !std::exchange(threatened, now);
        threatened = now;
        return Lost(*enemy) > 0;
    };
    EXPECT_TRUE(Sees(hasShot, 12));
    EXPECT_EQ(threats, 1);
    const int lost = Lost(*enemy);
    EXPECT_TRUE(Sees([&] { return hasShot() && Lost(*enemy) > lost; }, 12));
    EXPECT_EQ(threats, 1);
}

TEST_F(Units, EveryKindFindsItsEnemyHurtsItAndDies) {
    const struct {
        const char *name, *enemy;
    } kinds[] = {
        {"CombatDroid", "BugModel2AI"},
        {"CombatDroid", "Insect"},
        {"BugModel2AI", "CombatDroid"},
        {"Insect", "CombatDroid"},
        {"ArthromahreBoss", "CombatDroid"},
        {"BugModel2AIL2", "CombatDroid"},
        {"SmallScorpion", "CombatDroid"},
        {"Scorpion_Big", "Tank"},
        {"Reaver", "CombatDroid"},
        {"Tank", "BugModel2AI"},
        {"Drackmahre", "CombatDroid"},
        {"Tank", "Drackmahre"},
        {"TRepeater", "BugModel2AI"},
        {"Drone", "BugModel2AI"},
        {"Drone", "Insect"},
        {"Mech", "Arack"},
        {"Droid-01_Desert", "CombatDroid"},
        {"TankDroid", "Mech"},
        {"Arthromahre", "CombatDroid"},
        {"Arack", "TRepeater"},
        {"BugModel2AI", "Mech"},
    };
    for (const auto& [name, enemyName] : kinds) {
        SCOPED_TRACE(std::string(name) + " against " + enemyName);
        const Ref<TalvecAISystem> unit = Spawn(name, {0, 0, 16}), enemy = Dummy(enemyName, {});
        EXPECT_TRUE(Sees([&] { return Lost(*enemy) > 0; }, 12));

        Hurt(*unit, 1000000, DamageType::Bullet, *enemy);
        peers.Run(0.4f);
        game.Do([&] {
            const Ref<Ragdoll> ragdoll = unit->object.Get<Ragdoll>();
            EXPECT_TRUE(unit->AIAnimator->State() == "Death" || (ragdoll && ragdoll->HasFallen()) ||
                        !unit->object.GetBelow<Skeleton>());
            network->Destroy(enemy->object);
        });
        EXPECT_TRUE(Sees([&] { return !unit; }, 4));
    }
}

TEST_F(Units, BombsCorruptorsAndLarvaeGetThereAndLeaveNothingBehind) {
    for (const std::string name : {"BugBomb", "BugBombL2", "Corruptor", "Gastarias"}) {
        SCOPED_TRACE(name);
        const Ref<TalvecAISystem> unit = Spawn(name, {0, 0, 16}), enemy = Dummy("Mech", {});
        game.Do([&] { unit->TalvecEventsManagerComponent->SetDestinationPosition({0, 0, -5}); });
        const bool isHarmless = name == "Gastarias";
        const auto isHit = [&] { return Lost(*enemy) > 0 || enemy->HasSwitchedTeam(); };
        EXPECT_TRUE(Sees([&] { return isHarmless ? unit->AIReachedDestination : isHit(); }, 12));
        EXPECT_NE(isHit(), isHarmless);
        EXPECT_TRUE(Sees(
            [] {
                for (const Ref<ZelvorActor>& actor : livingActors->All())
                    actor->TakeDamage(1000000, DamageType::Bullet, 1, nullptr, nullptr);
                return FindAll<TalvecAISystem>().empty();
            },
            8));
    }
}

TEST_F(Units, AliensHurtBuildingsFromEverySideAndPlayers) {
    const Ref<ZelvorStructure> gate = Spawn<ZelvorStructure>("WarpGate", {});
    game.Do([&] { gate->transform.SetRotation(Quaternion::Euler(0, 30, 0)); });
    peers.Run(0.5f);
    std::vector<Ref<TalvecAISystem>> biters{Spawn("BugModel2AI", {14, 0, 0}),
                                            Spawn("BugModel2AI", {-10, 0, 10}), Spawn("Insect", {0, 0, -14}),
                                            Spawn("ArthromahreBoss", {0, 0, 12})};
    std::vector<int> bites(biters.size());
    for (std::size_t i = 0; i < biters.size(); ++i)
        biters[i]->OnDoDamageEvent.Listen([&, i] { ++bites[i]; });
    EXPECT_TRUE(Sees([&] { return std::ranges::min(bites) >= 2; }, 15));
    EXPECT_GT(Lost(*gate), 0);

    const Ref<ZelvorCharacter> player = Spawn<ZelvorCharacter>("PlayerAvatar", {30, 0, 50});
    // There is no rig for it to follow.
    game.Do([&] { player->object.Get<SetupPlayerAvatar>()->Destroy(); });
    for (const char* name : {"BugModel2AI", "Insect", "SmallScorpion", "Drackmahre"}) {
        peers.Run(0.1f);
        const int before = player->CurrentHealth;
        const Ref<TalvecAISystem> biter = Spawn(name, {20, 0, 50});
        EXPECT_TRUE(Sees([&] { return player->CurrentHealth < before; }, 6)) << name;
        game.Do([&] { network->Destroy(biter->object); });
    }
}

TEST_F(Units, BitersStayOutOfTheEyesOfAPlayerWhoWalksIntoThem) {
    const Ref<ZelvorCharacter> player = Spawn<ZelvorCharacter>("PlayerAvatar", {});
    // There is no rig for it to follow.
    game.Do([&] { player->object.Get<SetupPlayerAvatar>()->Destroy(); });
    player->StartingHealth = player->CurrentHealth = 1000000;
    for (const char* name : {"BugModel2AI", "BugModel2AIL2", "Insect", "ArthromahreBoss"}) {
        SCOPED_TRACE(name);
        game.Do([&] { player->transform.SetPosition({}); });
        const Ref<TalvecAISystem> biter = Spawn(name, {0, 0, 6});
        const auto isClear = [&] { return biter->attacks->Gap() > biter->AttackDistance * 0.7f; };
        int before = player->CurrentHealth;
        ASSERT_TRUE(Sees([&] { return player->CurrentHealth < before; }, 8));
        EXPECT_TRUE(isClear());
        for (int step = 1; step <= 3; ++step) {
            game.Do([&] {
                player->transform.SetPosition(
                    MoveToward(player->transform.Position(), biter->transform.Position().Flat(), 1));
            });
            peers.Run(0.5f);
            EXPECT_TRUE(isClear());
        }
        before = player->CurrentHealth;
        peers.Run(5);
        EXPECT_LT(player->CurrentHealth, before) << "it still reaches him";
        game.Do([&] { network->Destroy(biter->object); });
    }
}

TEST_F(Units, BitersThatCrowdAroundATurretDoNotStandInIt) {
    // From the middle to its feet, and from a biter's middle to its jaws.
    constexpr float Feet = 0.86f, Jaws = 0.95f;
    const Ref<ZelvorStructure> turret = Spawn<ZelvorStructure>("Turret", {});
    turret->StartingHealth = turret->CurrentHealth = 1000000;
    peers.Run(0.5f);
    std::vector<Ref<TalvecAISystem>> biters;
    for (int i = 0; i < 12; ++i) {
        biters.push_back(Spawn("BugModel2AI", {-11 + 2.0f * float(i), 0, 12}));
        biters.back()->StartingHealth = biters.back()->CurrentHealth = 100000;
    }
    const auto isInside = [&](const auto& biter) { return Apart(*biter, {}) < Feet + Jaws; };
    // One that steps around another may brush it.
    peers.Run(12);
    EXPECT_FALSE(Sees([&] { return std::ranges::any_of(biters, isInside); }, 12));
    EXPECT_GT(Lost(*turret), 0);
}

TEST_F(Units, LargeAliensPassAndAttackWithoutStandingInATurret) {
    // From the middle to its feet.
    constexpr float Feet = 0.86f;
    for (const char* name : {"ArthromahreBoss", "Reaver", "Scorpion_Big", "Arack"}) {
        SCOPED_TRACE(name);
        // It passes the first one on its way to the second.
        const Ref<ZelvorStructure> turret = Spawn<ZelvorStructure>("Turret", {0.5f, 0, 8}),
                                   goal = Spawn<ZelvorStructure>("Turret", {});
        turret->teamId = ZelvorActor::AlienTeam;
        for (const auto& one : {turret, goal})
            one->StartingHealth = one->CurrentHealth = 1000000;
        const Ref<TalvecAISystem> boss = Spawn(name, {0, 0, 20});
        boss->StartingHealth = boss->CurrentHealth = 1000000;
        float nearest = 100;
        EXPECT_FALSE(Sees(
            [&] {
                for (const auto& one : {turret, goal})
                    nearest = std::min(nearest, Apart(*boss, one->transform.Position()));
                return false;
            },
            14));
        EXPECT_GT(nearest, Feet + boss->m_NavMeshAgent->radius);
        EXPECT_GT(Lost(*goal), 0);
        game.Do([&] {
            for (const Ref<ZelvorActor>& one : std::vector<Ref<ZelvorActor>>{turret, goal, boss})
                network->Destroy(one->object);
        });
    }
}

TEST_F(Units, ASpitSplashesWhoStandsBesideItsVictim) {
    const Ref<TalvecAISystem> victim = Dummy("CombatDroid", {}),
                              neighbour = Dummy("CombatDroid", {1.2f, 0, 0});
    Spawn("Arthromahre", {0, 0, 10});
    EXPECT_TRUE(Sees([&] { return Lost(*victim) + Lost(*neighbour) > 0; }, 12));
    const auto [less, more] = std::minmax({Lost(*victim), Lost(*neighbour)});
    EXPECT_GT(less, 0);
    EXPECT_GT(more, less);
}

TEST_F(Units, ASpitBurstsThoughTheDeathThatItBringsTakesItsShooterAway) {
    const Ref<TalvecAISystem> victim = Dummy("CombatDroid", {}), shooter = Spawn("Arthromahre", {0, 0, 10});
    game.Do([&] { victim->CurrentHealth = 1; });
    victim->DeathEvent.Listen([&] { network->Destroy(shooter->object); });
    EXPECT_TRUE(Sees([&] { return victim->IsDead && !FindFirst<TalvecAIProjectile>(); }, 12));
}

TEST_F(Units, BitersThatComeInSingleFileSurroundTheirPrey) {
    Dummy("CombatDroid", {});
    std::vector<int> bites(5);
    for (std::size_t i = 0; i < bites.size(); ++i)
        Spawn("BugModel2AI", {0, 0, 6 + 2.0f * i})->OnDoDamageEvent.Listen([&, i] { ++bites[i]; });
    EXPECT_TRUE(Sees([&] { return std::ranges::min(bites) > 0; }, 12));
}

TEST_F(Units, AlliesHurtEachOtherOnlyByTheRules) {
    const Ref<TalvecAISystem> droid = Dummy("CombatDroid", {}), other = Dummy("CombatDroid", {5, 0, 0});
    const Ref<ZelvorStructure> gate = Spawn<ZelvorStructure>("WarpGate", {20, 0, 0});
    const struct {
        ZelvorActor& attacker;
        DamageType type;
        bool friendlyFire, hurts;
    } cases[] = {
        {*gate, DamageType::Fire, false, false},     {*gate, DamageType::Melee, false, false},
        {*gate, DamageType::Fire, true, true},       {*gate, DamageType::Bullet, false, true},
        {*gate, DamageType::Explosive, false, true}, {*other, DamageType::Bullet, true, false},
    };
    for (const auto& [attacker, type, friendlyFire, hurts] : cases) {
        game.Do([&] { AppSettings::instance->FriendlyFire = friendlyFire; });
        const int before = droid->CurrentHealth;
        Hurt(*droid, 10, type, attacker);
        EXPECT_EQ(before - droid->CurrentHealth, hurts ? 10 : 0) << NameOf(type) << " " << friendlyFire;
    }
}

TEST_F(Units, TurnsOnWhoHitsItAndALongShotIsWorthMore) {
    const Ref<TalvecAISystem> sniper = Dummy("CombatDroid", {0, 0, 70}),
                              bait = Dummy("CombatDroid", {-40, 0, 0});
    const Ref<TalvecAISystem> idle = Spawn("BugModel2AI", {}), busy = Spawn("BugModel2AI", {-35, 0, 0});
    ASSERT_TRUE(Sees([&] { return Lost(*bait) > 0; }));
    Hurt(*idle, 1, DamageType::Bullet, *sniper);
    EXPECT_EQ(idle->TargetTalvec, sniper);

    for (int hit = 0; hit < busy->TotalAggroHits; ++hit) {
        EXPECT_EQ(busy->TargetTalvec, bait);
        Hurt(*busy, 1, DamageType::Bullet, *sniper);
        peers.Run(0.6f);
    }
    EXPECT_TRUE(Sees([&] { return busy->TargetTalvec == sniper; }, 3));
    peers.Run(1);
    EXPECT_EQ(busy->TargetTalvec, sniper);

    const int points = idle->killPoints;
    Hurt(*idle, 1000, DamageType::Bullet, *sniper);
    Hurt(*idle, 1000, DamageType::Bullet, *sniper);
    EXPECT_EQ(idle->killPoints, 2 * points);
    EXPECT_EQ(idle->KilledById, sniper->ownerId);
    EXPECT_EQ(sniper->actorKills, 1);
}

TEST_F(Units, LeavesAloneWhatItDislikesOrCannotReach) {
    for (const Vector3 side : {Vector3{3, 1, 0}, Vector3{-3, 1, 0}})
        BuildWall(side, {1, 2, 7});
    for (const Vector3 side : {Vector3{0, 1, 3}, Vector3{0, 1, -3}})
        BuildWall(side, {7, 2, 1});
    const Ref<TalvecAISystem> walledIn = Dummy("CombatDroid", {}), far = Dummy("CombatDroid", {0, 0, 25});
    const Ref<ZelvorStructure> gate = Spawn<ZelvorStructure>("WarpGate", {9, 0, 8});
    const Ref<TalvecAISystem> bug = Spawn("BugModel2AI", {0, 0, 8});
    bug->targetValues[ZelvorActor::ActorNameId::WarpGate] = -1;
    EXPECT_TRUE(Sees([&] { return Lost(*far) > 0; }, 8));
    EXPECT_EQ(Lost(*walledIn), 0);
    EXPECT_EQ(Lost(*gate), 0);
}

TEST_F(Units, AnOrderedTargetIsFoughtFromAfarAndAroundCorners) {
    BuildWall({0, 2, 52}, {12, 4, 1});
    const Ref<TalvecAISystem> droid = Spawn("CombatDroid", {}), enemy = Dummy("ArthromahreBoss", {0, 0, 60});
    game.Do([&] { droid->object.Get<ControllableActor>()->AttackEnemy(enemy->id); });
    EXPECT_TRUE(Sees([&] { return Lost(*enemy) > 0; }, 25));
}

TEST_F(Units, FortyPassAGapOfSixMetres) {
    BuildWall({-53, 1, 0}, {100, 2, 1});
    BuildWall({53, 1, 0}, {100, 2, 1});
    std::vector<Ref<TalvecAISystem>> herd;
    for (int i = 0; i < 40; ++i) {
        herd.push_back(
            Spawn(i % 10 ? "BugModel2AI" : "ArthromahreBoss", {i % 10 * 3.0f - 14, 0, -8.0f - i / 10 * 3}));
        game.Do([&] { herd.back()->TalvecEventsManagerComponent->SetDestinationPosition({0, 0, 25}); });
    }
    EXPECT_TRUE(Sees(
        [&] { return std::ranges::all_of(herd, [](auto& one) { return one->transform.Position().z > 3; }); },
        35));
}

TEST_F(Units, LargeAliensPassAParkedTankThatFillsAGap) {
    BuildWall({-53.5f, 1, 0}, {100, 2, 1});
    BuildWall({53.5f, 1, 0}, {100, 2, 1});
    game.Do([] { network->Create("RideableTank", {}, Quaternion::Euler(0, 90, 0)); });
    std::vector<Ref<TalvecAISystem>> herd;
    for (const char* kind : {"ArthromahreBoss", "Reaver", "Arack", "Scorpion_Big"}) {
        herd.push_back(Spawn(kind, {0, 0, -10 - 5 * float(herd.size())}));
        game.Do([&] { herd.back()->TalvecEventsManagerComponent->SetDestinationPosition({0, 0, 35}); });
    }
    EXPECT_TRUE(Sees(
        [&] { return std::ranges::all_of(herd, [](auto& one) { return one->transform.Position().z > 8; }); },
        50));
}

TEST_F(Units, AnAlienThatIsStuckForAMinuteDies) {
    const Ref<TalvecAISystem> alien = Spawn("BugModel2AI", {}), droid = Spawn("CombatDroid", {40, 0, 60}),
                              turned = Spawn("BugModel2AI", {-40, 0, 60});
    // One that players have won over may stand guard.
    game.Do([&] { turned->ChangeTeams(0); });
    peers.Run(58);
    EXPECT_FALSE(alien->IsDead);
    EXPECT_TRUE(Sees([&] { return alien->IsDead; }, 3));
    peers.Run(3);
    EXPECT_FALSE(droid->IsDead || turned->IsDead);
}

TEST_F(Units, ThoseWhoChangeSidesFightTheirOwnAndComeBack) {
    const Ref<TalvecAISystem> droid = Spawn("CombatDroid", {}), friendly = Dummy("CombatDroid", {0, 0, 12});
    const Ref<ControllableActor> orders = droid->object.Get<ControllableActor>();
    peers.Run(1.2f);
    game.Do([&] { droid->ChangeTeams(ZelvorActor::AlienTeam); });
    EXPECT_FALSE(orders->acceptsOrders);
    EXPECT_TRUE(Sees([&] { return Lost(*friendly) > 0; }, 6));
    game.Do([&] { droid->RestoreTeams(); });
    peers.Run(2);
    EXPECT_TRUE(orders->acceptsOrders);
    EXPECT_FALSE(droid->CurrentTarget);
}

TEST(UnitsInAMatch, AnAlienThatBitesAGateLeftBehindCountsAsStuck) {
    for (const bool isLeftBehind : {false, true}) {
        SCOPED_TRACE(isLeftBehind);
        Story story;
        Story::Player& ann = InDesert(story);
        const Ref<TalvecAISystem> alien = ann.Ask([&] {
            AppSettings::instance->gameType = GameType::Protect;
            AppSettings::instance->gameState = GameState::GameInProgress;
            GameControllerBase& hub = *GameControllerBase::instance;
            hub.waveManager->target = CreateEmpty("Next gate");
            // Its fall would still end the match.
            if (!isLeftBehind)
                hub.waveManager->secondaryTargets = {hub.MainObjective};
            return network->Create("BugModel2AI", {3, 0, -8}, Quaternion::Look({-1, 0, -1}))
                ->Get<TalvecAISystem>();
        });
        for (int bites = 0; bites < 15; ++bites) {
            ann.game.Do([&] {
                if (!alien)
                    return;
                alien->SetTarget(GameControllerBase::instance->MainObjective);
                alien->AttackTimer = 100;
                alien->attacks->Attack();
            });
            story.peers.Run(5);
        }
        EXPECT_EQ(ann.Ask([&] { return alien && !alien->IsDead; }), !isLeftBehind);
    }
}

TEST(UnitsInAMatch, OnlyHurtUnitsAndBuildingsOfOnesOwnOfferTheLessonOfRepair) {
    Story story;
    InDesert(story).game.Do([] {
        OnBoardingManager& lessons = *CreateEmpty("Lessons")->Add<OnBoardingManager>();
        lessons.achievements = {{.id = OnBoardingManager::RepairLesson}};
        const auto make = [](const char* name) { return network->Create(name, {0, 0, 8}, {}); };
        const Ref<SceneObject> bug = make("BugModel2AI"), droid = make("CombatDroid");
        for (const Ref<SceneObject>& victim : {droid, droid, TheHub().MainObjective})
            victim->Get<ZelvorActor>()->TakeDamage(1, DamageType::Melee, 1, bug, bug);
        bug->Get<ZelvorActor>()->TakeDamage(1, DamageType::Bullet, 1, droid, droid);
        EXPECT_EQ(lessons.alerts.size(), 2u);
    });
}

TEST(Lob, ComesDownOnItsGoalAndRefusesWhatIsAsHighAsFar) {
    const Vector3 from{1, 2, 3}, goal{31, 8, -7};
    const Vector3 velocity = LobVelocity(from, goal).value();
    const float seconds = (goal - from).Flat().Length() / velocity.Flat().Length();
    EXPECT_LT(Distance(from + velocity * seconds - Vector3::Up * (LobGravity * seconds * seconds / 2), goal),
              0.01f);
    EXPECT_FALSE(LobVelocity({}, {10, 10, 0}));
    EXPECT_FALSE(LobVelocity({}, {0, -5, 0}));
}

}  // namespace
