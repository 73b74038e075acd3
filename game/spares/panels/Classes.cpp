/*
 * Adds the spare keyboards and panel controls to the list it is given. The bases Swing and
 * PanelKeyboard are not added here: AlphaThisObject and UI_BNKeyboard name them in their own
 * Describe, and PanelKeyboard is abstract, so no object can have it by itself.
 */
#include "game/spares/panels/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/spares/panels/AlphaThisObject.h"
#include "game/spares/panels/HoverButton.h"
#include "game/spares/panels/KeyboardInput.h"
#include "game/spares/panels/UIOptimizer.h"
#include "game/spares/panels/UI_BNKeyboard.h"
#include "game/spares/panels/URLOpener.h"
#include "game/spares/panels/VRButton.h"
#include "game/spares/panels/VRCoreKeyboard.h"
#include "game/spares/panels/VRKeyboardTextBox.h"
#include "game/spares/panels/VRSlider.h"
#include "game/spares/panels/VRToggle.h"

void AddSparePanelClasses(ClassList& classes) {
    classes.Add<AlphaThisObject>();
    classes.Add<HoverButton>();
    classes.Add<KeyboardInput>();
    classes.Add<UIOptimizer>();
    classes.Add<UI_BNKeyboard>();
    classes.Add<URLOpener>();
    classes.Add<VRButton>();
    classes.Add<VRCoreKeyboard>();
    classes.Add<VRKeyboardTextBox>();
    classes.Add<VRSlider>();
    classes.Add<VRToggle>();
}
