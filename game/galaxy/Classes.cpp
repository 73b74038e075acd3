#include "game/galaxy/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyGameController.h"

void AddGalaxyClasses(ClassList& classes) {
    classes.Add<GalaxyBattlesController>();
    classes.Add<GalaxyGameController>();
}
