#include "game/weapons/melee/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/melee/PuncherController.h"
#include "game/weapons/melee/PuncherDamager.h"

void AddMeleeClasses(ClassList& classes) {
    classes.Add<PuncherController>();
    classes.Add<PuncherDamager>();
}
