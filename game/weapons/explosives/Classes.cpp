/*
 * Registers the component classes of the explosives with the given list, so a new one needs its
 * header and a line here.
 */
#include "game/weapons/explosives/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/explosives/BugBomb.h"
#include "game/weapons/explosives/ExplodingForce.h"
#include "game/weapons/explosives/GrenadeCollisionDetection.h"
#include "game/weapons/explosives/GrenadeLauncherMod.h"
#include "game/weapons/explosives/ProximityBomb.h"
#include "game/weapons/explosives/RadialExplosion.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/explosives/VRTeamChangingGrenade.h"

// Charge is not among them: it is no component, but a part that a class such as BugBomb takes in
// through Inherits in its own Describe.
void AddExplosiveClasses(ClassList& classes) {
    classes.Add<BugBomb>();
    classes.Add<ProximityBomb>();
    classes.Add<ExplodingForce>();
    classes.Add<GrenadeCollisionDetection>();
    classes.Add<GrenadeLauncherMod>();
    classes.Add<RadialExplosion>();
    classes.Add<VRGrenade>();
    classes.Add<VRTeamChangingGrenade>();
}
