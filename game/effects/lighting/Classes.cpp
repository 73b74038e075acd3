/*
 * Enters the lighting components in the class list. Five of them write their fields into the
 * shared climate while they are on; the sixth, SceneLightingController, switches and tunes the
 * suns of a level.
 */
#include "game/effects/lighting/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/lighting/AGGlobalSettings.h"
#include "game/effects/lighting/AGGlobalSnowGrass.h"
#include "game/effects/lighting/AGGlobalSnowProps.h"
#include "game/effects/lighting/AGGlobalSnowTree.h"
#include "game/effects/lighting/AGGlobalWind.h"
#include "game/effects/lighting/SceneLightingController.h"

void AddLightingClasses(ClassList& classes) {
    classes.Add<AGGlobalSettings>();
    classes.Add<AGGlobalSnowGrass>();
    classes.Add<AGGlobalSnowProps>();
    classes.Add<AGGlobalSnowTree>();
    classes.Add<AGGlobalWind>();
    classes.Add<SceneLightingController>();
}
