/*
 * Adds the components of mounted guns and their stations to the class list it is given, one call
 * for each type. It keeps no state, and the types stand in alphabetical order, from `GunHandle` to
 * `WeaponStation`.
 */
#include "game/vehicles/guns/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles/guns/GunHandle.h"
#include "game/vehicles/guns/GunHandles.h"
#include "game/vehicles/guns/K2Cannons.h"
#include "game/vehicles/guns/RidableCannon.h"
#include "game/vehicles/guns/RidableTurretTriggerDetection.h"
#include "game/vehicles/guns/ShakenByGuns.h"
#include "game/vehicles/guns/StationDisplay.h"
#include "game/vehicles/guns/WeaponStation.h"

void AddMannedGunClasses(ClassList& classes) {
    classes.Add<GunHandle>();
    classes.Add<GunHandles>();
    classes.Add<K2Cannons>();
    classes.Add<RidableCannon>();
    classes.Add<RidableTurretTriggerDetection>();
    classes.Add<ShakenByGuns>();
    classes.Add<StationDisplay>();
    classes.Add<WeaponStation>();
}
