#include "game/command_ui/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/InGameMenuUIController.h"
#include "game/command_ui/WorldPlayerUI.h"

void AddCommandUiClasses(ClassList& classes) {
    classes.Add<InGameMenuUIController>();
    classes.Add<WorldPlayerUI>();
}
