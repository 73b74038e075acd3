#include "game/tutorials/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/tutorials/GameControllerTutorial.h"
#include "game/tutorials/IntroFadeController.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/tutorials/TipGeneratorController.h"
#include "game/tutorials/WeaponLessons.h"

void AddTutorialClasses(ClassList& classes) {
    classes.Add<GameControllerTutorial>();
    classes.Add<IntroFadeController>();
    classes.Add<OnBoardingManager>();
    classes.Add<TipGeneratorController>();
    classes.Add<WeaponLessons>();
}
