#include "engine/network/Network.h"
#include "game/foundation/tables/WeaponsConfiguration.h"
#include "game/weapons/TestRange.h"

namespace {

struct Use {
    std::string id;
    /// To be repeated: one pull of the trigger.
    std::string pull;
    float seconds;
};

class Cards : public testing::TestWithParam<Use> {};

INSTANTIATE_TEST_SUITE_P(
    Weapons, Cards,
    testing::Values(Use{"AK2", "tap MouseLeft 0.1 \n wait 0.1 \n", 0.2f},
                    Use{"AK5", "hold MouseLeft \n wait 1 \n", 1},
                    Use{"AK6", "hold MouseLeft \n wait 1 \n", 1},
                    Use{"AK4", "hold MouseLeft \n wait 1 \n", 1},
                    Use{"KL228", "tap MouseLeft 0.1 \n wait 0.1 \n", 0.2f},
                    Use{"AK8", "tap MouseLeft 0.1 \n wait 0.1 \n", 0.2f},
                    Use{"PlasmaBow", "hold MouseLeft \n wait 0.8 \n release MouseLeft \n wait 0.2 \n", 1},
                    Use{"EnergyBlade", "tap MouseLeft 0.1 \n wait 0.1 \n", 0.2f},
                    Use{"Flamethrower", "hold MouseLeft \n wait 1 \n", 1}),
    [](const auto& info) { return info.param.id; });

}  // namespace

TEST_P(Cards, SayWhatAWeaponDoesToOneEnemyASecond) {
    constexpr float Seconds = 12;
    constexpr int Plenty = 1000000;
    const Use& use = GetParam();
    Range range(Story::Gear::Mouse, use.id);
    const int told =
        range.player.Ask([&] { return AppSettings::instance->weaponConfig.FindById(use.id)->damageASecond; });
    Ref<ZelvorActor> alien;
    range.player.game.Do([&] {
        const Transform& rig = ZelvorPlayerController::instance->transform;
        const float distance = use.id == "EnergyBlade" ? 1.1f : 4;
        alien =
            network->Create("BugModel2AI", rig.Position() + rig.Forward() * distance, {})->Get<ZelvorActor>();
        alien->CurrentHealth = alien->StartingHealth = Plenty;
    });
    std::string script = "wait 0.3 \n aim BugModel2AI \n";
    for (float time = 0; time < Seconds; time += use.seconds)
        script += use.pull;
    ASSERT_TRUE(range.Plays(script));
    const float done = float(Plenty - range.player.Ask([&] { return alien->CurrentHealth; })) / Seconds;
    EXPECT_NEAR(done, told, 0.1f * float(told) + 1);
}
