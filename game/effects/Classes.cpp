/*
 * Hands one class list to ten groups of effects in turn, and each adds its own classes to it. A
 * caller so needs only this one function. A new group takes part once its header is included and
 * its call stands here.
 */
#include "game/effects/Classes.h"

#include "game/effects/animators/Classes.h"
#include "game/effects/cameras/Classes.h"
#include "game/effects/cinematics/Classes.h"
#include "game/effects/culling/Classes.h"
#include "game/effects/glows/Classes.h"
#include "game/effects/gore/Classes.h"
#include "game/effects/lighting/Classes.h"
#include "game/effects/props/Classes.h"
#include "game/effects/screens/Classes.h"
#include "game/effects/weather/Classes.h"

void AddCinematicClasses(ClassList& classes) {
    AddEffectAnimatorClasses(classes);
    AddCameraClasses(classes);
    AddStagingClasses(classes);
    AddCullingClasses(classes);
    AddGlowClasses(classes);
    AddGoreClasses(classes);
    AddLightingClasses(classes);
    AddPropClasses(classes);
    AddScreenClasses(classes);
    AddWeatherClasses(classes);
}
