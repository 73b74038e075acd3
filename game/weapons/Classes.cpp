/*
 * Fills one ClassList by handing it in turn to the Add function of each weapon folder. A class
 * gets here through its own folder's function, so a class added to one of these folders changes
 * nothing here, while a new folder needs both its include and its call.
 */
#include "game/weapons/Classes.h"

#include "game/weapons/ammunition/Classes.h"
#include "game/weapons/arrows/Classes.h"
#include "game/weapons/carrying/Classes.h"
#include "game/weapons/effects/Classes.h"
#include "game/weapons/explosives/Classes.h"
#include "game/weapons/fire/Classes.h"
#include "game/weapons/force/Classes.h"
#include "game/weapons/guns/Classes.h"
#include "game/weapons/melee/Classes.h"
#include "game/weapons/parts/Classes.h"
#include "game/weapons/selector/Classes.h"
#include "game/weapons/units/Classes.h"

void AddWeaponClasses(ClassList& classes) {
    AddAmmunitionClasses(classes);
    AddCarryingClasses(classes);
    AddWeaponEffectClasses(classes);
    AddExplosiveClasses(classes);
    AddMeleeClasses(classes);
    AddForceClasses(classes);
    AddFireClasses(classes);
    AddArrowClasses(classes);
    AddGunClasses(classes);
    AddGunPartClasses(classes);
    AddWeaponSelectorClasses(classes);
    AddUnitWeaponClasses(classes);
}
