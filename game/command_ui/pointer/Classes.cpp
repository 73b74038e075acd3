#include "game/command_ui/pointer/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/command_ui/pointer/VRButton.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/command_ui/pointer/VRSlider.h"
#include "game/command_ui/pointer/VRToggle.h"

void AddPointerClasses(ClassList& classes) {
    classes.Add<VRButton>();
    classes.Add<VRPointer>();
    classes.Add<VRSlider>();
    classes.Add<VRToggle>();
}
