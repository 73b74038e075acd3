#include "game/command_ui/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/WorldPlayerUI.h"
#include "game/command_ui/animators/Classes.h"
#include "game/command_ui/boards/Classes.h"
#include "game/command_ui/hud/Classes.h"

void AddCommandUiClasses(ClassList& classes) {
    classes.Add<WorldPlayerUI>();
    AddUiAnimatorClasses(classes);
    AddBoardClasses(classes);
    AddHudClasses(classes);
}
