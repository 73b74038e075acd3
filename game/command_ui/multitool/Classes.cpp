/*
 * Hands the multitool's component classes to the engine's class list, one line for each; a new
 * component of the tool is entered here too.
 */
#include "game/command_ui/multitool/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/multitool/MultiToolPointer.h"
#include "game/command_ui/multitool/MultitoolBeam.h"
#include "game/command_ui/multitool/MultitoolHUDController.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"

void AddMultitoolClasses(ClassList& classes) {
    classes.Add<MultiToolPointer>();
    classes.Add<MultitoolBeam>();
    classes.Add<MultitoolHUDController>();
    classes.Add<VRRemoteInteractor>();
}
