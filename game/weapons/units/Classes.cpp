/*
 * Adds the one component that arms units to the given list.
 */
#include "game/weapons/units/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/units/UnitsWeaponController.h"

void AddUnitWeaponClasses(ClassList& classes) {
    classes.Add<UnitsWeaponController>();
}
