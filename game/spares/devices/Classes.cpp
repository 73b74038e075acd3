/*
 * Registers the components that react to the device, the store or the editor, along with two plain
 * switches and the account callbacks.
 */
#include "game/spares/devices/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/spares/devices/EnableByEditor.h"
#include "game/spares/devices/EnableByPlatform.h"
#include "game/spares/devices/EnableByStore.h"
#include "game/spares/devices/EnableOnAwake.h"
#include "game/spares/devices/EnableSwitch.h"
#include "game/spares/devices/MaterialReplacerByPlatform.h"
#include "game/spares/devices/PicoCallbacks.h"

// ObjectSwitch and DeviceCondition are missing on purpose of use: they are bases, and their fields
// reach these classes through Inherits.
void AddSpareDeviceClasses(ClassList& classes) {
    classes.Add<EnableByEditor>();
    classes.Add<EnableByPlatform>();
    classes.Add<EnableByStore>();
    classes.Add<EnableOnAwake>();
    classes.Add<EnableSwitch>();
    classes.Add<MaterialReplacerByPlatform>();
    classes.Add<PicoCallbacks>();
}
