/*
 * Adds WorldPlayerUI itself and passes the same list on to the functions of the folders below,
 * which add their own classes. A class therefore belongs in the function of its folder, and a new
 * folder needs its header and its call here.
 */
#include "game/command_ui/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/WorldPlayerUI.h"
#include "game/command_ui/animators/Classes.h"
#include "game/command_ui/boards/Classes.h"
#include "game/command_ui/hud/Classes.h"
#include "game/command_ui/map/Classes.h"
#include "game/command_ui/menu/Classes.h"
#include "game/command_ui/multitool/Classes.h"
#include "game/command_ui/placement/Classes.h"
#include "game/command_ui/pointer/Classes.h"
#include "game/command_ui/settings/Classes.h"
#include "game/command_ui/strategy/Classes.h"

void AddCommandUiClasses(ClassList& classes) {
    classes.Add<WorldPlayerUI>();
    AddUiAnimatorClasses(classes);
    AddBoardClasses(classes);
    AddHudClasses(classes);
    AddPointerClasses(classes);
    AddHandMenuClasses(classes);
    AddMultitoolClasses(classes);
    AddStrategyClasses(classes);
    AddPlacementClasses(classes);
    AddMapClasses(classes);
    AddSettingsPageClasses(classes);
}
