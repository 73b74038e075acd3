/*
 * Holds the damageASecond of each weapon from WeaponsOfWorth() against the measured one.
 */
#include "game/weapons/TestCatalogue.h"

namespace {

class Cards : public testing::TestWithParam<WeaponsConfiguration::WeaponData> {};

INSTANTIATE_TEST_SUITE_P(Weapons, Cards, testing::ValuesIn(WeaponsOfWorth()),
                         [](const auto& info) { return info.param.id; });

}  // namespace

TEST_P(Cards, SayWhatAWeaponDoesToOneEnemyASecond) {
    const int told = GetParam().damageASecond;
    // A tenth plus one: a card of 50 passes from 44 to 56.
    EXPECT_NEAR(MeasuredDamageASecond(GetParam()), told, 0.1f * float(told) + 1)
        << "The card shows \"damageASecond\" of weapons.json.";
}
