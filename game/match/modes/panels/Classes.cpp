/*
 * Adds the component classes of the mode panels to the class list that the caller passes in. It
 * keeps no state itself, and a class's field names stand in its own Describe.
 */
#include "game/match/modes/panels/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/modes/panels/DeathMatchPanelController.h"
#include "game/match/modes/panels/ShipTimerController.h"
#include "game/match/modes/panels/SupremacyIconController.h"
#include "game/match/modes/panels/SupremacyPanelController.h"

void AddModePanelClasses(ClassList& classes) {
    classes.Add<DeathMatchPanelController>();
    classes.Add<DeathMatchTimerController>();
    classes.Add<DestroyTheBaseController>();
    classes.Add<ShipTimerController>();
    classes.Add<SupremacyIconController>();
    classes.Add<SupremacyPanelController>();
}
