/*
 * Registers the flame thrower and its particle collisions with the class list.
 */
#include "game/units/flames/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/units/flames/FireCollisionDetection.h"
#include "game/units/flames/FlameThrower.h"

void AddFlameClasses(ClassList& classes) {
    classes.Add<FireCollisionDetection>();
    classes.Add<FlameThrower>();
}
