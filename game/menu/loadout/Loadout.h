#pragma once

#include <vector>

#include "game/foundation/settings/InventoryMap.h"
#include "game/foundation/tables/WeaponsConfiguration.h"

/// Which weapons this player owns and carries. Every change is saved, and is on the body at once.
namespace Loadout {

using Weapon = WeaponsConfiguration::WeaponData;

/// What the armory lists, in the catalogue's order.
std::vector<const Weapon*> Offered();
bool IsLocked(const Weapon& weapon);
/// Null when the slot is empty, or holds what the catalogue doesn't know.
const Weapon* At(SlotPositions slot);
bool HasMultitool();
/// By how many percent more this player's research lets it hurt.
int DamageOfResearch(const Weapon& weapon);
/// To one enemy, with that; 0 for what is no gun.
int DamageASecond(const Weapon& weapon);
/// The dearest that the player has not, and can pay; null for none.
const Weapon* BestAffordable();
/// What the shop puts forward of all that the player can pay: nothing that does less than a weapon they own.
/// Null for none.
const Weapon* WorthBuying();

/// False when it can't be paid, or is owned already.
bool Buy(const Weapon& weapon);
/// Nothing happens for one that is locked or there already.
void Assign(SlotPositions slot, const Weapon& weapon);
void Clear(SlotPositions slot);

}  // namespace Loadout
