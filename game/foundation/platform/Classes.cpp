/*
 * Enters the component that switches controls by headset into the given class list.
 */
#include "game/foundation/platform/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/foundation/platform/EnableOnHMD.h"

void AddPlatformClasses(ClassList& classes) {
    classes.Add<EnableOnHMD>();
}
