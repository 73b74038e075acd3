/*
 * Puts the keyboard classes into the list that the caller hands in; a further one needs its own
 * line here to get into it.
 */
#include "game/command_ui/keyboards/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/keyboards/KeyboardInput.h"
#include "game/command_ui/keyboards/UI_BNKeyboard.h"
#include "game/command_ui/keyboards/VRCoreKeyboard.h"
#include "game/command_ui/keyboards/VRKeyboardTextBox.h"

void AddKeyboardClasses(ClassList& classes) {
    classes.Add<KeyboardInput>();
    classes.Add<UI_BNKeyboard>();
    classes.Add<VRCoreKeyboard>();
    classes.Add<VRKeyboardTextBox>();
}
