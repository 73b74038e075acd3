/*
 * Fills one class list from all the folders of spares, by handing the same list to the function of
 * each folder in turn.
 */
#include "game/spares/Classes.h"

#include "game/spares/devices/Classes.h"
#include "game/spares/doors/Classes.h"
#include "game/spares/flags/Classes.h"
#include "game/spares/panels/Classes.h"
#include "game/spares/players/Classes.h"
#include "game/spares/pools/Classes.h"
#include "game/spares/scenery/Classes.h"
#include "game/spares/scripts/Classes.h"
#include "game/spares/things/Classes.h"

// A new class is added in the function of its own folder; only a new folder needs a line here.
void AddSpares(ClassList& classes) {
    AddSpareDeviceClasses(classes);
    AddSpareDoorClasses(classes);
    AddFlagGameClasses(classes);
    AddSparePanelClasses(classes);
    AddSparePlayerClasses(classes);
    AddPoolClasses(classes);
    AddSpareSceneryClasses(classes);
    AddSpareScriptClasses(classes);
    AddSpareThingClasses(classes);
}
