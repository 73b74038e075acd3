#include "game/foundation/platform/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/foundation/platform/EnableByEditor.h"
#include "game/foundation/platform/EnableByPlatform.h"
#include "game/foundation/platform/EnableByStore.h"
#include "game/foundation/platform/EnableOnAwake.h"
#include "game/foundation/platform/EnableOnHMD.h"
#include "game/foundation/platform/EnableSwitch.h"
#include "game/foundation/platform/MaterialReplacerByPlatform.h"
#include "game/foundation/platform/PicoCallbacks.h"

void AddPlatformClasses(ClassList& classes) {
    classes.Add<EnableByEditor>();
    classes.Add<EnableByPlatform>();
    classes.Add<EnableByStore>();
    classes.Add<EnableOnAwake>();
    classes.Add<EnableOnHMD>();
    classes.Add<EnableSwitch>();
    classes.Add<MaterialReplacerByPlatform>();
    classes.Add<PicoCallbacks>();
}
