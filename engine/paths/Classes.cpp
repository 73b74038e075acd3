/*
 * Registers the four components of path finding in a class list, from which a game can then create
 * them.
 */
#include "engine/paths/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Obstacle.h"
#include "engine/paths/WalkArea.h"
#include "engine/paths/WalkSurface.h"

void AddPathClasses(ClassList& classes) {
    classes.Add<Agent>();
    classes.Add<Obstacle>();
    classes.Add<WalkArea>();
    classes.Add<WalkSurface>();
}
