#include "game/interaction/buttons/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/interaction/buttons/PhysicalButtonController.h"

void AddPhysicalButtonClasses(ClassList& classes) {
    classes.Add<PhysicalButtonController>();
}
