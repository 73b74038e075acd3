/*
 * Registers the weather's components with the class list that the caller hands in: what follows
 * the viewer, gusts and their timing, sounds of places, the colour of stirred snow, ground
 * materials and the switches for storms.
 */
#include "game/effects/weather/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/weather/AroundTheViewer.h"
#include "game/effects/weather/EnvironmentEffectsController.h"
#include "game/effects/weather/PlaceSounds.h"
#include "game/effects/weather/SandEffectController.h"
#include "game/effects/weather/StirsSnow.h"
#include "game/effects/weather/TerrainChanger.h"
#include "game/effects/weather/WeatherController.h"

void AddWeatherClasses(ClassList& classes) {
    classes.Add<AroundTheViewer>();
    classes.Add<EnvironmentEffectsController>();
    classes.Add<PlaceSounds>();
    classes.Add<SandEffectController>();
    classes.Add<StirsSnow>();
    classes.Add<TerrainChanger>();
    classes.Add<WeatherController>();
}
