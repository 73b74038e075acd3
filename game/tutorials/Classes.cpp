#include "game/tutorials/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/tutorials/GameControllerTutorial.h"
#include "game/tutorials/OnBoardingManager.h"

void AddTutorialClasses(ClassList& classes) {
    classes.Add<GameControllerTutorial>();
    classes.Add<OnBoardingManager>();
}
