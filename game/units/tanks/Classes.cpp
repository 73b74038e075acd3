/*
 * Enters the five component types of the tanks in the class list that it is given, so that one
 * call brings in them all.
 */
#include "game/units/tanks/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/units/tanks/SiegeTankAbility.h"
#include "game/units/tanks/TankMovement.h"
#include "game/units/tanks/TankTurretController.h"
#include "game/units/tanks/TankUpgradeController.h"
#include "game/units/tanks/TrackBelts.h"

void AddTankClasses(ClassList& classes) {
    classes.Add<SiegeTankAbility>();
    classes.Add<TankMovement>();
    classes.Add<TankTurretController>();
    classes.Add<TankUpgradeController>();
    classes.Add<TrackBelts>();
}
