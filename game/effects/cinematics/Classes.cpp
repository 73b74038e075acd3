#include "game/effects/cinematics/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/effects/cinematics/CargoShpController.h"
#include "game/effects/cinematics/ConquerIntroController.h"
#include "game/effects/cinematics/SpaceShipCinematicController.h"
#include "game/effects/cinematics/SurvivalCinematicController.h"

void AddStagingClasses(ClassList& classes) {
    classes.Add<CargoShpController>();
    classes.Add<ConquerIntroController>();
    classes.Add<SpaceShipCinematicController>();
    classes.Add<SurvivalCinematicController>();
}
