/*
 * Makes the campaign's component classes known to the engine's class list, one `Add` for each.
 */
#include "game/galaxy/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/galaxy/CreateCoopGalaxyConquest.h"
#include "game/galaxy/GalaxyBattlesController.h"
#include "game/galaxy/GalaxyBoard.h"
#include "game/galaxy/GalaxyDusk.h"
#include "game/galaxy/GalaxyEndedPanel.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/GalaxyMapBrowserController.h"
#include "game/galaxy/GalaxyPlanetMissionController.h"
#include "game/galaxy/GalaxyRewardsUIController.h"
#include "game/galaxy/InfluencePopUpController.h"

// A new component of the campaign needs its own line here as well as its header above.
void AddGalaxyClasses(ClassList& classes) {
    classes.Add<CreateCoopGalaxyConquest>();
    classes.Add<GalaxyBattlesController>();
    classes.Add<GalaxyBoard>();
    classes.Add<GalaxyDusk>();
    classes.Add<GalaxyEndedPanel>();
    classes.Add<GalaxyGameController>();
    classes.Add<GalaxyMapBrowserController>();
    // This one and `GalaxyPlanetSign` have no include under their own names; they come in through
    // the headers above.
    classes.Add<GalaxyPlanetController>();
    classes.Add<GalaxyPlanetMissionController>();
    classes.Add<GalaxyPlanetSign>();
    classes.Add<GalaxyRewardsUIController>();
    classes.Add<InfluencePopUpController>();
}
