#include "game/command_ui/multitool/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"

void AddMultitoolClasses(ClassList& classes) {
    classes.Add<VRRemoteInteractor>();
}
