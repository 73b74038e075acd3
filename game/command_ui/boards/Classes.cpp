#include "game/command_ui/boards/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/boards/InGameMenuUIController.h"

void AddBoardClasses(ClassList& classes) {
    classes.Add<InGameMenuUIController>();
}
