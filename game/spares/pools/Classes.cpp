/*
 * Registers the three components of the pools, so that content can name them by class.
 */
#include "game/spares/pools/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/spares/pools/PoolDetection.h"
#include "game/spares/pools/PoolManager.h"
#include "game/spares/pools/PoolObject.h"

void AddPoolClasses(ClassList& classes) {
    classes.Add<PoolDetection>();
    classes.Add<PoolManager>();
    classes.Add<PoolObject>();
}
