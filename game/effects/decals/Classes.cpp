/*
 * Adds the decals' one component, `CreateDecalMesh`, to the class list.
 */
#include "game/effects/decals/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/decals/CreateDecalMesh.h"

void AddDecalClasses(ClassList& classes) {
    classes.Add<CreateDecalMesh>();
}
