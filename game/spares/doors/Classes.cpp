/*
 * Registers the doors, their managers, the lid and the chest that listens to it.
 */
#include "game/spares/doors/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/spares/doors/ChestController.h"
#include "game/spares/doors/DoorController.h"
#include "game/spares/doors/HoriDoorManager.h"
#include "game/spares/doors/Lid.h"
#include "game/spares/doors/SlidingDoor.h"
#include "game/spares/doors/VertDoorManager.h"

// The order is alphabetical and not by inheritance: HoriDoorManager comes before VertDoorManager,
// its base.
void AddSpareDoorClasses(ClassList& classes) {
    classes.Add<ChestController>();
    classes.Add<DoorController>();
    classes.Add<HoriDoorManager>();
    classes.Add<Lid>();
    classes.Add<SlidingDoor>();
    classes.Add<VertDoorManager>();
}
