/*
 * Registers the charged rifle, the arrow and the bow with the class list that the caller hands in.
 */
#include "game/weapons/arrows/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/arrows/AK2Controller.h"
#include "game/weapons/arrows/CoreBow.h"
#include "game/weapons/arrows/VRArrow.h"

void AddArrowClasses(ClassList& classes) {
    classes.Add<AK2Controller>();
    classes.Add<VRArrow>();
    classes.Add<CoreBow>();
}
