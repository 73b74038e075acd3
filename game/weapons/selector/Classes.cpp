/*
 * Registers the component classes of the weapon selector with the given list: the selector itself,
 * its slots, and the effects for near hands and ghost weapons.
 */
#include "game/weapons/selector/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/selector/HandApproach.h"
#include "game/weapons/selector/HologramWeaponController.h"
#include "game/weapons/selector/UISlotItemSelectorController.h"
#include "game/weapons/selector/UIWeaponSelectorController.h"

void AddWeaponSelectorClasses(ClassList& classes) {
    classes.Add<HandApproach>();
    classes.Add<HologramWeaponController>();
    classes.Add<UISlotItemSelectorController>();
    classes.Add<UIWeaponSelectorController>();
}
