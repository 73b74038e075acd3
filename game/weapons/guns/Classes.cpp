/*
 * Enters the gun components in the caller's class list, one `Add` each; a further component needs
 * its own line here.
 */
#include "game/weapons/guns/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/guns/GunEffects.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/guns/VRGunHandlerRef.h"
#include "game/weapons/guns/VRPhysicalBullet.h"

void AddGunClasses(ClassList& classes) {
    classes.Add<GunEffects>();
    classes.Add<VRGunHandler>();
    classes.Add<VRGunHandlerRef>();
    classes.Add<VRPhysicalBullet>();
}
