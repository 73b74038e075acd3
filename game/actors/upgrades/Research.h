#pragma once

/// The ids of the armory's table that mean something to the game.
namespace Research {

inline constexpr int CannonTower = 1;
inline constexpr int Barrage = 8;
/// Can be had again and again.
inline constexpr int TeamSwitchGrenade = 9;
inline constexpr int MechCockpit = 10;

constexpr bool RaisesDamage(int id) {
    return id >= 2 && id <= 4;
}

constexpr bool RaisesHealth(int id) {
    return id >= 5 && id <= 7;
}

}  // namespace Research
