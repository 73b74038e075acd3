/*
 * Every `seconds`, starting at once, destroys the copy that is playing, if any, and creates the
 * next as a child.
 */
#include "game/gallery/bodies/Encore.h"

#include "engine/objects/Create.h"

void Encore::Describe(ClassOf<Encore>& it) {
    it.Field("act", &Encore::act);
    it.Field("seconds", &Encore::seconds);
}

void Encore::Begin() {
    if (playing)
        playing->Destroy();
    playing = Create(*act, {.parent = object});
}
