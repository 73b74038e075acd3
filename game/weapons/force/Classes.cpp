/*
 * Adds four weapon components to the class list that it is given, from the energy pulse to the
 * gravity gun.
 */
#include "game/weapons/force/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/force/EnergyPulse.h"
#include "game/weapons/force/EnergyShield.h"
#include "game/weapons/force/GravityGrabbable.h"
#include "game/weapons/force/GravityGunController.h"

void AddForceClasses(ClassList& classes) {
    classes.Add<EnergyPulse>();
    classes.Add<EnergyShield>();
    classes.Add<GravityGrabbable>();
    classes.Add<GravityGunController>();
}
