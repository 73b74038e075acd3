/*
 * Adds the components of particular structures to the list that it is given; a new one of this
 * kind needs its own line in the function below.
 */
#include "game/actors/structures/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/structures/BunkerProtection.h"
#include "game/actors/structures/PermanentShield.h"
#include "game/actors/structures/SideLight.h"
#include "game/actors/structures/TwoStateDoor.h"
#include "game/actors/structures/WarpExtractorController.h"

void AddStructureClasses(ClassList& classes) {
    classes.Add<BunkerProtection>();
    classes.Add<PermanentShield>();
    classes.Add<SideLight>();
    classes.Add<TwoStateDoor>();
    classes.Add<WarpExtractorController>();
}
