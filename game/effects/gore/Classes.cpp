/*
 * Enters both gore components, the frame-rate-bound extras and the burst itself, in the class
 * list.
 */
#include "game/effects/gore/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/gore/DeathExplosionController.h"
#include "game/effects/gore/GoreExplosion.h"

void AddGoreClasses(ClassList& classes) {
    classes.Add<DeathExplosionController>();
    classes.Add<GoreExplosion>();
}
