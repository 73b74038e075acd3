/*
 * Enters the settings page in the class list, its one class here.
 */
#include "game/command_ui/settings/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/settings/ContextualUISettings.h"

void AddSettingsPageClasses(ClassList& classes) {
    classes.Add<ContextualUISettings>();
}
