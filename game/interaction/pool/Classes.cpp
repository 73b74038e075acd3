/*
 * Adds the components of the item pool to the given class list, so that one call covers them.
 */
#include "game/interaction/pool/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/interaction/pool/DestroyIn.h"
#include "game/interaction/pool/PoolingManager.h"
#include "game/interaction/pool/SceneObjectSettings.h"

void AddItemPoolClasses(ClassList& classes) {
    classes.Add<DestroyIn>();
    classes.Add<PoolingManager>();
    classes.Add<SceneObjectSettings>();
}
