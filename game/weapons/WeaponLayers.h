#pragma once

#include "engine/physics/Layers.h"

/// The layers of "layers.json" that weapons treat in their own way.
namespace WeaponLayers {

inline constexpr int Default = 0, Alive = 8, Minerals = 9, Weapons = 11, Ground = 12, EnergyShield = 14,
                     Debris = 16;
/// What casings come to rest on.
inline constexpr LayerMask Floors = LayerBit(Default) | LayerBit(Ground);

}  // namespace WeaponLayers
