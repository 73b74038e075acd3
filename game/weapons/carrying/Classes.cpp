/*
 * Registers the components for storing items in slots and stocks, for networked weapons and for
 * hand movements with the given list.
 */
#include "game/weapons/carrying/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/carrying/HandMoves.h"
#include "game/weapons/carrying/InventoryStorage.h"
#include "game/weapons/carrying/ItemSlot.h"
#include "game/weapons/carrying/WeaponNetManager.h"

void AddCarryingClasses(ClassList& classes) {
    classes.Add<InventoryStorage>();
    classes.Add<ItemSlot>();
    classes.Add<WeaponNetManager>();
    classes.Add<HandMoves>();
}
