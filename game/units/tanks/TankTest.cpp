/*
 * Plays whole tanks in the arena and checks what shows from outside: how they drive and back away,
 * what their shells do, and whether a peer that joins later sees the same siege. Orders are given
 * inside game.Do, then the peers run until the effect can be seen.
 */
#include "engine/animation/Skeleton.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableAbility.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/multiplayer/avatars/SetupPlayerAvatar.h"
#include "game/units/UnitAttacks.h"
#include "game/units/shells/ExplosiveProjectile.h"
#include "game/units/tanks/TankTurretController.h"
#include "game/units/testing/Arena.h"

namespace {

using Tanks = Arena;

// The goal is straight behind the tank, so after one second it must still be within 0.5 m of its
// start, busy with turning.
TEST_F(Tanks, TurnsBeforeItDrives) {
    const Ref<TalvecAISystem> tank = Spawn("Tank", {});
    const auto belt = [&] {
        Skeleton& skeleton = *tank->object.GetBelow<Skeleton>();
        return skeleton.Local(skeleton.Find("Belt2")).position;
    };
    const Vector3 resting = belt();
    game.Do([&] { tank->object.Get<ControllableActor>()->Move({0, 0, -20}); });
    peers.Run(1);
    EXPECT_LT(Apart(*tank, {}), 0.5f);
    EXPECT_TRUE(Sees([&] { return Apart(*tank, {0, 0, -20}) < 3.5f; }, 12));
    EXPECT_LT(Angle(tank->transform.Forward(), -Vector3::Forward), 5);
    EXPECT_GT(Distance(belt(), resting), 0.001f) << "The belts run.";
}

TEST_F(Tanks, ATurnedOneBacksAwayFromThePersonWhomItAttacks) {
    const Ref<ZelvorCharacter> person = Spawn<ZelvorCharacter>("PlayerAvatar", {});
    const Ref<TalvecAISystem> tank = Spawn("Tank", {0, 0, 3});
    game.Do([&] {
        // It would wait for a player's rig.
        person->object.Get<SetupPlayerAvatar>()->Destroy();
        tank->ChangeTeams(ZelvorActor::AlienTeam);
    });
    EXPECT_TRUE(Sees([&] { return Apart(*tank, person->transform.Position()) > 5; }, 10));
}

TEST_F(Tanks, ResearchStrengthensItsLobbedShellsToo) {
    const auto shellDamage = [&](int researched) {
        const Ref<TalvecAISystem> tank = Spawn("Tank", {});
        float damage = 0;
        game.Do([&] {
            tank->object.Get<UpgradeController>()->upgradedDamage = researched;
            tank->attacks->ShootAt({0, 0, 60});
            // Shell and tank are destroyed before the next call, or FindFirst could find the shell
            // of the earlier one.
            const Ref<ExplosiveProjectile> shell = FindFirst<ExplosiveProjectile>();
            damage = shell->damage;
            network->Destroy(shell->object);
            network->Destroy(tank->object);
        });
        peers.Run(0.1f);
        return damage;
    };
    EXPECT_EQ(shellDamage(30), shellDamage(0) + 30);
}

TEST_F(Tanks, DugInItStandsAndShellsFarTargetsAndPlacesAlsoForNewcomers) {
    Join("Bob");
    // At 70 m the target is beyond the 40 m that a driving tank shoots, but within the 80 m of one
    // dug in.
    const Ref<TalvecAISystem> tank = Spawn("Tank", {}), far = Dummy("ArthromahreBoss", {0, 0, 70});
    const Ref<ControllableActor> orders = tank->object.Get<ControllableActor>();
    peers.Run(2);
    game.Do([&] { orders->UseSpecialAbility(); });
    EXPECT_TRUE(Sees([&] { return Lost(*far) > 0; }, 12));
    EXPECT_LT(Apart(*tank, {}), 0.5f);

    // This one is 100 m away, outside the detection radius of 90 and the range of 80, so only a
    // barrage can hit it.
    const Ref<TalvecAISystem> unseen = Dummy("ArthromahreBoss", {-80, 0, -60});
    game.Do([&] { orders->BarrageMode({-80, 0, -60}); });
    EXPECT_TRUE(Sees([&] { return Lost(*unseen) > 0; }, 11));

    // Cat joins after both orders, so her copy can only know of them from what is sent to
    // newcomers.
    TestGame& cat = Join("Cat");
    peers.Run(0.3f);
    const Ref<TankTurretController> copy = In<TankTurretController>(cat, tank->id);
    EXPECT_TRUE(copy->barrageMode && copy->object.Get<ControllableAbility>()->AbilityOn);
    game.Do([&] { orders->UseSpecialAbility(); });
    peers.Run(0.3f);
    EXPECT_FALSE(copy->barrageMode || copy->object.Get<ControllableAbility>()->AbilityOn);
    // TankMovement holds the speed at 0 while the tank is dug in; a positive one shows that it
    // drives again.
    EXPECT_GT(tank->RunSpeed, 0);
}

}  // namespace
