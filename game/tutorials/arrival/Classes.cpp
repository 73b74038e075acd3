/*
 * Adds the arrival's three classes to the list handed in, one line for each, and keeps nothing
 * itself.
 */
#include "game/tutorials/arrival/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/tutorials/arrival/GameControllerIntroScene.h"
#include "game/tutorials/arrival/IntroManager.h"
#include "game/tutorials/arrival/LoadTutorialAdditive.h"

void AddArrivalClasses(ClassList& classes) {
    classes.Add<GameControllerIntroScene>();
    classes.Add<IntroManager>();
    classes.Add<LoadTutorialAdditive>();
}
