/*
 * Enters this folder's two component classes into the list it is given.
 */
#include "game/hud/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/hud/InGameMenuUIController.h"
#include "game/hud/WorldPlayerUI.h"

void AddHudClasses(ClassList& classes) {
    classes.Add<InGameMenuUIController>();
    classes.Add<WorldPlayerUI>();
}
