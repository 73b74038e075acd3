/*
 * Enters the component classes of the tutorials in the list that the caller passes, one `Add` for
 * each class, and then lets the arrival and hall folders enter their own in the same list.
 */
#include "game/tutorials/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/ControllerButtonsController.h"
#include "game/tutorials/JetPackArcTutorial.h"
#include "game/tutorials/LessonGuide.h"
#include "game/tutorials/LessonLine.h"
#include "game/tutorials/LessonWords.h"
#include "game/tutorials/NewcomerQuestion.h"
#include "game/tutorials/OnBoardingManager.h"
#include "game/tutorials/OneTimeTips.h"
#include "game/tutorials/ReloadIndicatorController.h"
#include "game/tutorials/ReloadLesson.h"
#include "game/tutorials/TipGeneratorController.h"
#include "game/tutorials/TutorialAlertController.h"
#include "game/tutorials/WeaponLessons.h"
#include "game/tutorials/arrival/Classes.h"
#include "game/tutorials/first_battle/IntroFadeController.h"
#include "game/tutorials/first_battle/SurvivalIntroController.h"
#include "game/tutorials/hall/Classes.h"

void AddTutorialClasses(ClassList& classes) {
    // Sorted by class name whatever the folder, so the two from `first_battle` stand among the
    // others. A new class needs its header above and a line here.
    classes.Add<ControlHint>();
    // Its nested `Button` has a `Describe` too, but gets no line of its own here.
    classes.Add<ControllerButtonsController>();
    classes.Add<IntroFadeController>();
    classes.Add<JetPackArcTutorial>();
    classes.Add<LessonGuide>();
    classes.Add<LessonLine>();
    classes.Add<LessonWords>();
    classes.Add<NewcomerQuestion>();
    classes.Add<OnBoardingManager>();
    classes.Add<OneTimeTips>();
    classes.Add<ReloadIndicatorController>();
    classes.Add<ReloadLesson>();
    classes.Add<SurvivalIntroController>();
    classes.Add<TipGeneratorController>();
    classes.Add<TutorialAlertController>();
    classes.Add<WeaponLessons>();
    // These folders keep their own lists, so a class of theirs is added there.
    AddArrivalClasses(classes);
    AddHallClasses(classes);
}
