/*
 * Sets the lamp's strength from the time left since Play, and switches it off at zero.
 */
#include "engine/effects/Flash.h"

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Lamp.h"

void Flash::Describe(ClassOf<Flash>& it) {
    it.Field("strength", &Flash::strength);
    it.Field("seconds", &Flash::seconds);
    it.Method("Play", &Flash::Play);
}

void Flash::Play() {
    left = seconds;
}

void Flash::OnLateFrame() {
    const Ref<Lamp> lamp = object.Get<Lamp>();
    lamp->SetEnabled(left > 0);
    if (left <= 0)
        return;
    // Squared below: at half the time, strength 20 is down to 5.
    const float share = left / seconds;
    lamp->strength = strength * share * share;
    left -= FrameTime();
}
