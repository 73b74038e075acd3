#include "game/weapons/explosives/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/explosives/BugBomb.h"
#include "game/weapons/explosives/ProximityBomb.h"

void AddExplosiveClasses(ClassList& classes) {
    classes.Add<BugBomb>();
    classes.Add<ProximityBomb>();
}
