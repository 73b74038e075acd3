#include "game/weapons/Classes.h"

#include "game/weapons/ammunition/Classes.h"
#include "game/weapons/carrying/Classes.h"
#include "game/weapons/effects/Classes.h"
#include "game/weapons/explosives/Classes.h"
#include "game/weapons/guns/Classes.h"
#include "game/weapons/parts/Classes.h"
#include "game/weapons/selector/Classes.h"
#include "game/weapons/units/Classes.h"

void AddWeaponClasses(ClassList& classes) {
    AddAmmunitionClasses(classes);
    AddCarryingClasses(classes);
    AddWeaponEffectClasses(classes);
    AddExplosiveClasses(classes);
    AddGunClasses(classes);
    AddGunPartClasses(classes);
    AddWeaponSelectorClasses(classes);
    AddUnitWeaponClasses(classes);
}
