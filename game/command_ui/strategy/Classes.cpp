/*
 * Adds the four classes of the mouse's command view to the given list; a further class needs its
 * own Add here.
 */
#include "game/command_ui/strategy/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/strategy/FPSRemoteInteractor.h"
#include "game/command_ui/strategy/RTSViewController.h"
#include "game/command_ui/strategy/SelectionBox.h"
#include "game/command_ui/strategy/StrategyPerch.h"

void AddStrategyClasses(ClassList& classes) {
    classes.Add<FPSRemoteInteractor>();
    classes.Add<RTSViewController>();
    classes.Add<SelectionBox>();
    classes.Add<StrategyPerch>();
}
