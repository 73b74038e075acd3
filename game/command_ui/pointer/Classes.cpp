/*
 * Adds the pointer component to the class list it is given.
 */
#include "game/command_ui/pointer/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/pointer/VRPointer.h"

void AddPointerClasses(ClassList& classes) {
    classes.Add<VRPointer>();
}
