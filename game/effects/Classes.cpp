#include "game/effects/Classes.h"

#include "game/effects/cameras/Classes.h"
#include "game/effects/decals/Classes.h"
#include "game/effects/gore/Classes.h"
#include "game/effects/lighting/Classes.h"
#include "game/effects/weather/Classes.h"

void AddCinematicClasses(ClassList& classes) {
    AddCameraClasses(classes);
    AddDecalClasses(classes);
    AddGoreClasses(classes);
    AddLightingClasses(classes);
    AddWeatherClasses(classes);
}
