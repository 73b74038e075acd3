/*
 * Lets a camera draw into a texture that its own object wears.
 */
#include "game/gallery/Monitor.h"

#include "engine/scenery/Drawn.h"

void Monitor::Describe(ClassOf<Monitor>& it) {
    it.Field("camera", &Monitor::camera);
    it.Field("width", &Monitor::width);
    it.Field("height", &Monitor::height);
}

void Monitor::OnCreated() {
    // The size is read only here, so a later change of width or height has no effect.
    camera->target = std::make_shared<LiveTexture>(Image(width, height));
    object.Get<Drawn>()->SetTexture("colourMap", camera->target);
}
