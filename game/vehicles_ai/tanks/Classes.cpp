/*
 * Adds the five tank components to the class list, among them the turret and the siege ability
 * that the tank tests look up on a spawned tank.
 */
#include "game/vehicles_ai/tanks/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/tanks/SiegeTankAbility.h"
#include "game/vehicles_ai/tanks/TankMovement.h"
#include "game/vehicles_ai/tanks/TankTurretController.h"
#include "game/vehicles_ai/tanks/TankUpgradeController.h"
#include "game/vehicles_ai/tanks/TrackBelts.h"

void AddTankClasses(ClassList& classes) {
    classes.Add<SiegeTankAbility>();
    classes.Add<TankMovement>();
    classes.Add<TankTurretController>();
    classes.Add<TankUpgradeController>();
    classes.Add<TrackBelts>();
}
