#include "game/effects/lighting/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/lighting/AGGlobalSettings.h"
#include "game/effects/lighting/AGGlobalSnowGrass.h"
#include "game/effects/lighting/AGGlobalSnowProps.h"
#include "game/effects/lighting/AGGlobalSnowTree.h"
#include "game/effects/lighting/AGGlobalWind.h"
#include "game/effects/lighting/ConfigureLightByPlatform.h"
#include "game/effects/lighting/LightFlicker.h"
#include "game/effects/lighting/LightSource.h"
#include "game/effects/lighting/SceneLightingController.h"
#include "game/effects/lighting/ShadowController.h"

void AddLightingClasses(ClassList& classes) {
    classes.Add<AGGlobalSettings>();
    classes.Add<AGGlobalSnowGrass>();
    classes.Add<AGGlobalSnowProps>();
    classes.Add<AGGlobalSnowTree>();
    classes.Add<AGGlobalWind>();
    classes.Add<ConfigureLightByPlatform>();
    classes.Add<LightFlicker>();
    classes.Add<LightSource>();
    classes.Add<SceneLightingController>();
    classes.Add<ShadowController>();
}
