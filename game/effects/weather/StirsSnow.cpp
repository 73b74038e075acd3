/*
 * Gives the particles and the trail on its object the colour of snow while the climate has snow on
 * props. It does so in each frame, so it also reaches effects added later.
 */
#include "game/effects/weather/StirsSnow.h"

#include "engine/effects/Particles.h"
#include "engine/effects/Trail.h"
#include "engine/scenery/Climate.h"

void StirsSnow::Describe(ClassOf<StirsSnow>& it) {
    it.Field("colour", &StirsSnow::colour);
}

void StirsSnow::OnFrame() {
    if (climate->propSnow.intensity <= 0)
        return;
    const auto paint = [this](EffectLook& look) {
        look.colour = {colour.r, colour.g, colour.b, look.colour.a};
    };
    if (const Ref<Particles> particles = object.Get<Particles>())
        paint(*particles);
    if (const Ref<Trail> trail = object.Get<Trail>())
        paint(*trail);
}
