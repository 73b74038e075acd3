/*
 * Plays tanks in a test arena. One test orders a drive to a place behind the tank; the other digs
 * it in, lets it shell, and checks that a player who joins late sees the same state.
 */
#include "game/actors/orders/ControllableAbility.h"
#include "game/vehicles_ai/tanks/TankTurretController.h"
#include "game/vehicles_ai/testing/Arena.h"

namespace {

using Tanks = Arena;

TEST_F(Tanks, TurnsBeforeItDrives) {
    const Ref<TalvecAISystem> tank = Spawn("Tank", {});
    game.Do([&] { tank->object.Get<ControllableActor>()->Move({0, 0, -20}); });
    peers.Run(1);
    // The goal lies straight behind, so after one second the tank may have turned but hardly
    // moved.
    EXPECT_LT(Apart(*tank, {}), 0.5f);
    EXPECT_TRUE(Sees([&] { return Apart(*tank, {0, 0, -20}) < 3.5f; }, 12));
    EXPECT_LT(Angle(tank->transform.Forward(), -Vector3::Forward), 5);
}

TEST_F(Tanks, DugInItStandsAndShellsFarTargetsAndPlacesAlsoForNewcomers) {
    Join("Bob");
    const Ref<TalvecAISystem> tank = Spawn("Tank", {}), far = Dummy("ArthromahreBoss", {0, 0, 70});
    const Ref<ControllableActor> orders = tank->object.Get<ControllableActor>();
    peers.Run(2);
    game.Do([&] { orders->UseSpecialAbility(); });
    EXPECT_TRUE(Sees([&] { return Lost(*far) > 0; }, 12));
    EXPECT_LT(Apart(*tank, {}), 0.5f);

    // This dummy stands 100 metres off, as 80 and 60 make 100, and is hit by the order to shell
    // its place.
    const Ref<TalvecAISystem> unseen = Dummy("ArthromahreBoss", {-80, 0, -60});
    game.Do([&] { orders->BarrageMode({-80, 0, -60}); });
    EXPECT_TRUE(Sees([&] { return Lost(*unseen) > 0; }, 11));

    // Cat joins after both orders, so her copy can't have got its state from those calls as they
    // were made.
    TestGame& cat = Join("Cat");
    peers.Run(0.3f);
    const Ref<TankTurretController> copy = In<TankTurretController>(cat, tank->id);
    EXPECT_TRUE(copy->barrageMode && copy->object.Get<ControllableAbility>()->AbilityOn);
    game.Do([&] { orders->UseSpecialAbility(); });
    peers.Run(0.3f);
    EXPECT_FALSE(copy->barrageMode || copy->object.Get<ControllableAbility>()->AbilityOn);
    // A second use ends the siege, and the tank can drive again.
    EXPECT_GT(tank->RunSpeed, 0);
}

}  // namespace
