/*
 * Enters the four glow components in the class list; the glows and their manager depend on each
 * other, so both are listed.
 */
#include "game/effects/glows/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/glows/DoomGlow.h"
#include "game/effects/glows/DoomGlowManager.h"
#include "game/effects/glows/LevelEdge.h"
#include "game/effects/glows/ProceduralProjector.h"

void AddGlowClasses(ClassList& classes) {
    classes.Add<DoomGlow>();
    classes.Add<DoomGlowManager>();
    classes.Add<LevelEdge>();
    classes.Add<ProceduralProjector>();
}
