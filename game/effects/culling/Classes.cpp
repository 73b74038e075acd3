/*
 * Adds the components that hide things by the player's place to the class list. `Renderers` is not
 * among them, being a plain member of the groups and volumes.
 */
#include "game/effects/culling/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/culling/OcclusionActorManager.h"
#include "game/effects/culling/OcclusionGroup.h"
#include "game/effects/culling/OcclusionManager.h"
#include "game/effects/culling/WarpgateOcclusionElements.h"
#include "game/effects/culling/WarpgateOcclusionManager.h"

void AddCullingClasses(ClassList& classes) {
    classes.Add<OcclusionActorManager>();
    classes.Add<OcclusionGroup>();
    classes.Add<OcclusionManager>();
    classes.Add<WarpgateOcclusionElements>();
    classes.Add<WarpgateOcclusionManager>();
}
