/*
 * Each frame writes a sine wave between `low` and `high` into a float of the material, one full
 * swing every `seconds`.
 */
#include "game/gallery/Pulse.h"

#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/scenery/Drawn.h"

void Pulse::Describe(ClassOf<Pulse>& it) {
    it.Field("value", &Pulse::value);
    it.Field("low", &Pulse::low);
    it.Field("high", &Pulse::high);
    it.Field("seconds", &Pulse::seconds);
}

void Pulse::OnFrame() {
    age += FrameTime();
    // Halved and raised by 0.5, the sine runs from 0 to 1: with 5 seconds it is 0.5 at first and 1
    // after 1.25.
    object.Get<Drawn>()->SetFloat(value, Blend(low, high, 0.5f + std::sin(age / seconds * 2 * Pi) / 2));
}
