/*
 * Registers the turret components with the engine's ClassList, one Add for each type.
 * DefenceStructure is abstract, as it leaves Engage pure, and Sockets serves as a base, so neither
 * is entered here.
 */
#include "game/actors/turrets/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/turrets/HomingMissile.h"
#include "game/actors/turrets/MechMissileController.h"
#include "game/actors/turrets/MissileLauncher.h"
#include "game/actors/turrets/TurretEffectsController.h"
#include "game/actors/turrets/TurretShot.h"
#include "game/actors/turrets/VRSamComtroller.h"
#include "game/actors/turrets/VRTurretController.h"

void AddTurretClasses(ClassList& classes) {
    classes.Add<HomingMissile>();
    classes.Add<MechMissileController>();
    classes.Add<MissileLauncher>();
    classes.Add<TurretEffectsController>();
    classes.Add<TurretShot>();
    classes.Add<VRSamComtroller>();
    classes.Add<VRTurretController>();
}
