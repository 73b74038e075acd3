/*
 * Enters the spare things in the given list; a new one needs both its include and its line here.
 */
#include "game/spares/things/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/spares/things/BasicToggle.h"
#include "game/spares/things/NetworkObject.h"
#include "game/spares/things/PhysicButtonRbController.h"
#include "game/spares/things/SimulatorController.h"

void AddSpareThingClasses(ClassList& classes) {
    classes.Add<BasicToggle>();
    classes.Add<NetworkObject>();
    classes.Add<PhysicButtonRbController>();
    classes.Add<SimulatorController>();
}
