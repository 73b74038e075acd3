/*
 * Checks the vest without hardware: a recording device writes down each part and pattern that the
 * player starts, and the test compares that text. Haptics have to be enabled and the device
 * attached before the first shot, and the order of the shots matters, since steady patterns from
 * one check still run in the next.
 */
#include <gtest/gtest.h>

#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/testing/ManagedGame.h"

namespace {

using VestEffect = KeltarsBhapticsPlayer::Effect;

struct RecordingVest : KeltarsBhapticsPlayer::Device {
    void Play(KeltarsBhapticsPlayer::Source source, const std::string& name,
              const KeltarsBhapticsPlayer::Pattern&) override {
        played += std::string(NameOf(source)) + ":" + name + " ";
    }
    std::string played;
};

TEST(Vest, RestartsShotsButLetsFlamesRunAndHasEveryPattern) {
    ManagedGame game;
    game.Start();
    const auto vest = std::make_shared<RecordingVest>();
    // The record is cleared first, so the result holds only what this one shot started.
    const auto fire = [&](const std::string& weapon, bool left, bool both) {
        vest->played.clear();
        game.Do(
            [&] { KeltarsBhapticsPlayer::Worn()->PlayWeaponEffect(VestEffect::Recoil, weapon, left, both); });
        return vest->played;
    };
    game.With([&](AppSettings& settings) {
        EXPECT_FALSE(KeltarsBhapticsPlayer::Worn());
        settings.EnableHaptics(true);
        KeltarsBhapticsPlayer::Worn()->device = vest;
    });
    // The same text twice shows that the second shot wasn't held back by the first.
    for (int shot = 0; shot < 2; ++shot)
        EXPECT_EQ(fire("AK8", true, false), "LArm:recoil_AK5_L LVest:AK2_AK5_VestRecoilL ");
    EXPECT_EQ(fire("Flamethrower", false, false),
              "RArm:recoil_Flamethrower_R RVest:flamethrowerVestRecoilR ");
    // The right side still runs from the shot before, so only the left side begins.
    EXPECT_EQ(fire("Flamethrower", false, true), "LArm:recoil_Flamethrower_L LVest:flamethrowerVestRecoilL ");
    // This outlasts the flame patterns, so the next shot may start them again.
    game.Run(0.6f);
    EXPECT_NE(fire("Flamethrower", false, false), "");
    EXPECT_EQ(fire("Multi", false, true), "");

    // A pattern that is missing is an error, which fails the test.
    for (const char* weapon : {"AK2", "AK9", "PlasmaBow", "Gravity"})
        fire(weapon, false, true);
    // Twenty rounds, ten for each hand, give the random choices many chances to name a missing
    // pattern.
    game.Do([] {
        for (int round = 0; round < 20; ++round)
            for (const auto& [name, effect] : EnumerationOf<VestEffect>().Values())
                KeltarsBhapticsPlayer::Worn()->PlayEffect(VestEffect(effect), round % 2);
    });
}

}  // namespace
