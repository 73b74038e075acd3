/*
 * Each frame turns the direction back towards the sun into the planet's own axes, so the light
 * stays right while either of them turns.
 */
#include "game/spares/scenery/LightSource.h"

#include "engine/scenery/Planet.h"

void LightSource::Describe(ClassOf<LightSource>& it) {
    it.Field("Sun", &LightSource::sun);
}

void LightSource::OnFrame() {
    if (sun)
        object.Get<Planet>()->lightFrom = transform.DirectionToLocal(-sun->transform.Forward());
}
