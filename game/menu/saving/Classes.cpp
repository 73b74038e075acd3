/*
 * Registers the four component classes of this folder with the given `ClassList` in one call, so
 * callers need none of their headers.
 */
#include "game/menu/saving/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/menu/saving/PreferenceSaver.h"
#include "game/menu/saving/RestartGamePopUp.h"
#include "game/menu/saving/RestoreProgressPopUp.h"
#include "game/menu/saving/SaveGameController.h"

void AddSavingClasses(ClassList& classes) {
    classes.Add<PreferenceSaver>();
    classes.Add<RestartGamePopUp>();
    classes.Add<RestoreProgressPopUp>();
    classes.Add<SaveGameController>();
}
