/*
 * Adds the two flame components, FireCollisionDetection and FlameThrower, to the class list.
 */
#include "game/vehicles_ai/flames/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/flames/FireCollisionDetection.h"
#include "game/vehicles_ai/flames/FlameThrower.h"

void AddFlameClasses(ClassList& classes) {
    classes.Add<FireCollisionDetection>();
    classes.Add<FlameThrower>();
}
