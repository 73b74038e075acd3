#include "game/vehicles_ai/shells/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/shells/ExplosiveProjectile.h"

void AddShellClasses(ClassList& classes) {
    classes.Add<ExplosiveProjectile>();
}
