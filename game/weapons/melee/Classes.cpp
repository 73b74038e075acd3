/*
 * Registers the component classes of the melee weapons with the class list, one Add for each.
 * Classes are entered by hand, so a new melee component needs both its include and its own Add
 * here.
 */
#include "game/weapons/melee/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/melee/AxeCollisionsController.h"
#include "game/weapons/melee/CoreEnergyBlade.h"
#include "game/weapons/melee/EnergyBlade.h"
#include "game/weapons/melee/EnergyBladeDamager.h"
#include "game/weapons/melee/EnergyBladeReplicator.h"
#include "game/weapons/melee/PuncherController.h"
#include "game/weapons/melee/PuncherDamager.h"
#include "game/weapons/melee/ThrowableAxe.h"

void AddMeleeClasses(ClassList& classes) {
    classes.Add<AxeCollisionsController>();
    classes.Add<CoreEnergyBlade>();
    classes.Add<EnergyBlade>();
    classes.Add<EnergyBladeDamager>();
    classes.Add<EnergyBladeReplicator>();
    classes.Add<PuncherController>();
    classes.Add<PuncherDamager>();
    classes.Add<ThrowableAxe>();
}
