
/*
 * Tests sentinels and nests by planting them, running simulated time and looking at the outcome.
 * The first tests use a bare arena, where peers join and leave to show that a nest's growth and
 * death survive a change of master. The last two play in a running match, since a nest's broods
 * depend on its current wave.
 */
#include "engine/paths/Obstacle.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/hive/AlienSentinel.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/testing/Story.h"
#include "game/units/testing/Arena.h"

namespace {

class Hive : public Arena {
protected:
    // Creates a template as the room's own, so that it doesn't belong to a single player, and
    // returns its component T.
    template <class T>
    Ref<T> Plant(const std::string& name, Vector3 place) {
        Ref<T> made;
        game.Do([&] { made = network->Create(name, place, Quaternion::Identity, OwnedBy::Room)->Get<T>(); });
        return made;
    }
};

// The invisible droid must not wake it, though it stands nearer than the one that does.
TEST_F(Hive, ASentinelWakesBurnsOnceAShotAndGoesBackToSleep) {
    Join("Bob");
    const Ref<AlienSentinel> sentinel = Plant<AlienSentinel>("AlienSentinel", {});
    const Ref<TalvecAISystem> unseen = Dummy("CombatDroid", {8, 0, 0});
    unseen->isInvisible = true;
    peers.Run(2);
    EXPECT_EQ(sentinel->currentState, AlienSentinel::SentinelState::Sleeping);

    const Ref<TalvecAISystem> droid = Dummy("CombatDroid", {0, 0, -10});
    EXPECT_FALSE(Sees([&] { return Lost(*droid) > 0; }, 5.4f));
    // So the first burn falls between 5.4 and 6.7 seconds after the droid appears.
    EXPECT_TRUE(Sees([&] { return Lost(*droid) > 0; }, 1.3f));
    peers.Run(1);
    // A second later the loss is still that of one burn: a shot that lasts must not hurt again on
    // each frame.
    EXPECT_EQ(Lost(*droid), sentinel->damage);

    game.Do([&] {
        sentinel->TakeDamage(3, DamageType::Bullet, 1, droid->object, nullptr);
        network->Destroy(droid->object);
    });
    EXPECT_TRUE(Sees([&] { return sentinel->currentState == AlienSentinel::SentinelState::Sleeping; }, 25));
    peers.Run(2.5f);
    // The 3 points it lost above have come back.
    EXPECT_EQ(Lost(*sentinel), 0);
}

TEST_F(Hive, ASentinelFallsApartAndLosesItsEyeToAShotThere) {
    // The eye is at the height of the horn, so one ray goes there and the other at 1.5, into the
    // body.
    for (const bool inTheEye : {true, false}) {
        const Ref<AlienSentinel> sentinel = Plant<AlienSentinel>("AlienSentinel", {});
        const Ref<TalvecAISystem> droid = Dummy("CombatDroid", {0, 0, -10});
        ASSERT_TRUE(Sees([&] { return sentinel->currentState == AlienSentinel::SentinelState::Charging; }));
        const Ref<RigidBody> horn = sentinel->rigidbodies.at(1);
        const float height = horn->transform.Position().y;
        game.Do([&] {
            const Vector3 from{0, inTheEye ? height : 1.5f, -5};
            const Hit hit = physics->Ray(from, Vector3::Forward, 10).value();
            sentinel->TakePointDamage(1000, DamageType::Bullet, Vector3::Forward, hit, 100, droid->object,
                                      nullptr);
            network->Destroy(droid->object);
        });
        EXPECT_EQ(sentinel->sentinelHead->IsActive(), !inTheEye);
        EXPECT_TRUE(Sees([&] { return horn->transform.Position().y < height - 1; }, 1.5f));
        // The reference turns false once the sentinel is gone, which also clears the place for the
        // second round.
        EXPECT_TRUE(Sees([&] { return !sentinel; }));
    }
}

TEST_F(Hive, ANestGrowsAndGoesUnderMasterAfterMaster) {
    const Ref<AlienSpawner> bud = Plant<AlienSpawner>("SK_ScaramarSpawner", {});
    const int id = bud->id;
    game.Do([&] { bud->SetSpawnerVisualState(0); });
    TestGame& bob = Join("Bob");
    peers.Run(1);
    // The first master leaves while the bud is still growing, so Bob has to finish the growth.
    peers.Remove(game);

    const Ref<AlienSpawner> nest = In<AlienSpawner>(bob, id);
    ASSERT_TRUE(peers.RunUntil(bob, [&] { return nest->spawnerLevel == 1; }, 11));
    bob.Do([&] {
        nest->InitSpawnerL2();
        // Asking twice must do no harm: Cat later finds a scale of 1.6 and a shield that vanishes
        // with the nest.
        nest->InitSpawnerL2();
        EXPECT_FALSE(nest->HasEnoughSentinels());
        EXPECT_TRUE(nest->BuildSentinels());
        // Refused, as the first sentinel is still on its way.
        EXPECT_FALSE(nest->BuildSentinels());
    });
    EXPECT_TRUE(peers.RunUntil(bob, [&] { return nest->HasEnoughSentinels(); }, 11));

    // Cat comes after the growth, so she must be given its results without having seen it.
    TestGame& cat = Join("Cat");
    peers.Run(1);
    const Ref<AlienSpawner> copy = In<AlienSpawner>(cat, id);
    EXPECT_FLOAT_EQ(copy->transform.LocalScale().x, 1.6f);
    EXPECT_TRUE(copy->energyShieldActor);
    // Held apart from the nest, to ask after the shield itself once the nest is dying.
    const Ref<SceneObject> shield = copy->energyShieldActor;
    bob.Do([&] { nest->TakeDamage(1000, DamageType::Bullet, 1, CreateEmpty("Nobody"), nullptr); });
    peers.Run(1);
    EXPECT_FALSE(shield);
    cat.Do([&] { EXPECT_FALSE(copy->HasEnoughSentinels()) << "A sentinel has outlived its nest."; });
    // Bob leaves before the dead nest is removed, and Cat must see to that as the new master.
    peers.Remove(bob);
    EXPECT_TRUE(peers.RunUntil(cat, [&] { return !copy; }, 18));
}

TEST_F(Hive, ANestTakesItsGuardsAlongButNotThoseOfTheNext) {
    const Ref<AlienSpawner> nest = Plant<AlienSpawner>("SK_ScaramarSpawner", {}),
                            next = Plant<AlienSpawner>("SK_ScaramarSpawner", {-14, 0, 0});
    // They stand 9 and 10 from the dying nest, but the second is only 4 from the other nest.
    // Nearly the same distance, yet a different fate.
    const Ref<AlienSentinel> onTheWay = Plant<AlienSentinel>("AlienSentinel", {9, 0, 0}),
                             ofTheNext = Plant<AlienSentinel>("AlienSentinel", {-10, 0, 0});
    peers.Run(1);
    game.Do([&] {
        nest->TakeDamage(9999, DamageType::Bullet, 1, CreateEmpty("Nobody"), nullptr);
        EXPECT_TRUE(nest->IsDead);
        EXPECT_TRUE(onTheWay->IsDead);
        EXPECT_FALSE(ofTheNext->IsDead);
        EXPECT_FALSE(next->IsDead);
    });
}

TEST(HiveInAMatch, ANestThatIsHitBreedsTheWavesKindsForAWhile) {
    Story story;
    Story::Player& ann = story.Alone();
    Ref<AlienSpawner> nest;
    Ref<WaveManager> waves;
    ann.game.Do([&] {
        waves = GameControllerBase::instance->waveManager;
        waves->externalSpawn = true;
        GameControllerBase::instance->StartGameBase();
        nest = network->Create("SK_ScaramarSpawner", {0, 0, 45}, Quaternion::Identity, OwnedBy::Room)
                   ->Get<AlienSpawner>();
        nest->SetSpawnerInSelfDefenseMode();
    });
    story.peers.Run(2);
    EXPECT_EQ(waves->aliveEnemies.size(), 0u);
    ann.game.Do([&] { nest->TakeDamage(1, DamageType::Bullet, 1, waves->target, nullptr); });
    // Broods are due 1.5, 3.18 and 5.04 seconds after the hit and a fourth at 7.08, so 5.7 seconds
    // leave room for three and their clips.
    story.peers.Run(5.7f);
    // Those already killed are counted too, as an alien may die before the check.
    EXPECT_EQ(std::ssize(waves->aliveEnemies) + waves->waveKilledEnemies, 3);
}

TEST(HiveInAMatch, LargeAliensAreBornWhereTheyHaveRoom) {
    Story story;
    Story::Player& ann = story.Alone();
    Ref<AlienSpawner> nest;
    ann.game.Do([&] {
        WaveManager& waves = *GameControllerBase::instance->waveManager;
        waves.externalSpawn = true;
        GameControllerBase::instance->StartGameBase();
        // Done for all waves, so it doesn't matter which is the current one.
        for (Wave& wave : waves.waves)
            wave.enemyTypes = {"ArthromahreBoss"};
        nest = network->Create("SK_ScaramarSpawner", {0, 0, 45}, Quaternion::Identity, OwnedBy::Room)
                   ->Get<AlienSpawner>();
        // Shuts large agents out of places 1 to 3 and leaves place 0 open.
        for (int i = 1; i < 4; ++i) {
            const Vector3 place = nest->spawnPositions.at(std::size_t(i))->transform.Position();
            const Ref<Obstacle> rocks = CreateEmpty("Rocks", {.position = place})->Add<Obstacle>();
            rocks->size = {5, 3, 5};
            rocks->kind = "Large";
        }
    });
    story.peers.Run(2);
    ann.game.Do([&] {
        const Vector3 open = nest->spawnPositions.at(0)->transform.Position();
        // Eight births, because one could land at the open place by luck. An even pick among four
        // places would do so eight times in a row once in 65536.
        for (int i = 0; i < 8; ++i)
            nest->Spawn();
        const auto& brood = GameControllerBase::instance->waveManager->aliveEnemies;
        EXPECT_EQ(brood.size(), 8u);
        for (const auto& alien : brood)
            EXPECT_LT(Distance(alien->transform.Position(), open), 3);
    });
}

}  // namespace
