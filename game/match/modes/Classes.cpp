/*
 * Registers the components of the modes with the `ClassList` it is given, then hands the same list
 * on to the functions for mode objects and panels. `BasesMode` isn't among them: it has pure
 * virtual methods, so only classes derived from it can be created.
 */
#include "game/match/modes/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/GameControllerConquer.h"
#include "game/match/modes/GameControllerDeathMatch.h"
#include "game/match/modes/GameControllerDomination.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSupremacy.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/match/modes/SnowRescueController.h"
#include "game/match/modes/SpawnerController.h"
#include "game/match/modes/StageConfig.h"
#include "game/match/modes/objects/Classes.h"
#include "game/match/modes/panels/Classes.h"

void AddModeClasses(ClassList& classes) {
    classes.Add<BaseDifficultyActivator>();
    classes.Add<GameControllerCTF>();
    classes.Add<GameControllerConquer>();
    classes.Add<GameControllerDeathMatch>();
    classes.Add<GameControllerDomination>();
    classes.Add<GameControllerProtect>();
    classes.Add<GameControllerSupremacy>();
    classes.Add<GameControllerSurvival>();
    classes.Add<SnowRescueController>();
    classes.Add<SpawnerController>();
    classes.Add<StageConfig>();
    // Classes from the `objects` and `panels` folders are entered by these two, not in the list
    // above.
    AddModeObjectClasses(classes);
    AddModePanelClasses(classes);
}
