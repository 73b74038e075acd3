/*
 * Adds the four component classes used for placing structures to the list it is given: carrier of
 * the ghost, deposit sign, forbidden zone and range ring.
 */
#include "game/command_ui/placement/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/placement/DepositSign.h"
#include "game/command_ui/placement/Materializer.h"
#include "game/command_ui/placement/SpawnBlockedController.h"
#include "game/command_ui/placement/TacticalSpawnLimitController.h"

void AddPlacementClasses(ClassList& classes) {
    classes.Add<DepositSign>();
    classes.Add<Materializer>();
    classes.Add<SpawnBlockedController>();
    classes.Add<TacticalSpawnLimitController>();
}
