/*
 * Enters four components into the given class list: the timed removal, the frame rate gate, the
 * shadow distance and the version label.
 */
#include "game/foundation/scripts/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/foundation/scripts/AutoDestroy.h"
#include "game/foundation/scripts/FPSComponentEnabler.h"
#include "game/foundation/scripts/ShadowDistance.h"
#include "game/foundation/scripts/ShowApplicationVersion.h"

void AddScripts(ClassList& classes) {
    classes.Add<AutoDestroy>();
    classes.Add<FPSComponentEnabler>();
    classes.Add<ShadowDistance>();
    classes.Add<ShowApplicationVersion>();
}
