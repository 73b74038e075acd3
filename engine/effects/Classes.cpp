/*
 * Names the effect classes to a ClassList in one call, so that its caller needs none of their
 * headers.
 */
#include "engine/effects/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/effects/Decal.h"
#include "engine/effects/Flash.h"
#include "engine/effects/Globe.h"
#include "engine/effects/Particles.h"
#include "engine/effects/SpiralGalaxy.h"
#include "engine/effects/StarField.h"
#include "engine/effects/Tracer.h"
#include "engine/effects/Trail.h"
#include "engine/effects/Vista.h"
#include "engine/effects/WorldLine.h"

// Each class is added by its type alone, so a new effect needs both its header above and a line
// here.
void AddEffectClasses(ClassList& classes) {
    classes.Add<Decal>();
    classes.Add<Flash>();
    classes.Add<Globe>();
    classes.Add<Particles>();
    classes.Add<SpiralGalaxy>();
    classes.Add<StarField>();
    classes.Add<Tracer>();
    classes.Add<Trail>();
    classes.Add<Vista>();
    classes.Add<WorldLine>();
}
