/*
 * Adds the two shell components to the class list, the plain explosive one and the team switcher.
 */
#include "game/vehicles_ai/shells/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/shells/ExplosiveProjectile.h"
#include "game/vehicles_ai/shells/ExplosiveTeamSwitcherProjectile.h"

void AddShellClasses(ClassList& classes) {
    classes.Add<ExplosiveProjectile>();
    classes.Add<ExplosiveTeamSwitcherProjectile>();
}
