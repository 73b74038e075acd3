/*
 * Adds the two components that stage scripted moments, `ConquerIntroController` and
 * `SurvivalCinematicController`, to the class list.
 */
#include "game/effects/cinematics/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/cinematics/ConquerIntroController.h"
#include "game/effects/cinematics/SurvivalCinematicController.h"

void AddStagingClasses(ClassList& classes) {
    classes.Add<ConquerIntroController>();
    classes.Add<SurvivalCinematicController>();
}
