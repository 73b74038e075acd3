#include "game/command_ui/menu/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/ContextualUIEditActor.h"
#include "game/command_ui/menu/ContextualUIEditStructure.h"
#include "game/command_ui/menu/ContextualUIInventory.h"

void AddHandMenuClasses(ClassList& classes) {
    classes.Add<ContextualUIController>();
    classes.Add<ContextualUIEditActor>();
    classes.Add<ContextualUIEditStructure>();
    classes.Add<ContextualUIInventory>();
}
