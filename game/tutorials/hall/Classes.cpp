/*
 * Enters each class of the hall in the list, which belongs to the caller and is only added to
 * here. A further class for the hall needs its own line among these.
 */
#include "game/tutorials/hall/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/tutorials/hall/GameControllerTutorial.h"
#include "game/tutorials/hall/HallExit.h"
#include "game/tutorials/hall/ParachuteTutorialController.h"
#include "game/tutorials/hall/TutorialIndexController.h"
#include "game/tutorials/hall/TutorialSpawner.h"
#include "game/tutorials/hall/TutorialTipButton.h"

void AddHallClasses(ClassList& classes) {
    classes.Add<GameControllerTutorial>();
    classes.Add<HallExit>();
    classes.Add<ParachuteTutorialController>();
    classes.Add<TutorialIndexController>();
    classes.Add<TutorialSpawner>();
    classes.Add<TutorialTipButton>();
}
