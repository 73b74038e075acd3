/*
 * Registers the explosive shell and its team-switching kind with the class list.
 */
#include "game/units/shells/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/units/shells/ExplosiveProjectile.h"
#include "game/units/shells/ExplosiveTeamSwitcherProjectile.h"

void AddShellClasses(ClassList& classes) {
    classes.Add<ExplosiveProjectile>();
    classes.Add<ExplosiveTeamSwitcherProjectile>();
}
